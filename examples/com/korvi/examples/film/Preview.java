package com.korvi.examples.film;

import com.korvi.brevan.IPlayerListener;
import com.korvi.brevan.engine.PlayerWrapper;
import com.korvi.brevan.engine.ScriptWrapper;
import com.korvi.platform.Screen;
import java.awt.AWTError;
import java.awt.BorderLayout;
import java.awt.Dimension;
import java.awt.EventQueue;
import java.awt.GraphicsEnvironment;
import java.awt.HeadlessException;
import java.awt.Rectangle;
import java.awt.event.WindowAdapter;
import java.awt.event.WindowEvent;
import java.util.concurrent.CountDownLatch;
import javax.swing.JButton;
import javax.swing.JComponent;
import javax.swing.JFrame;
import javax.swing.JPanel;
import javax.swing.JSlider;
import javax.swing.KeyStroke;

/**
 * Plays a script in a window with a pause button and a seek bar. The player calls its listener on the render thread,
 * which hands everything on to Swing's.
 */
final class Preview implements IPlayerListener {
    private static final int WIDTH = 960;
    private static final int HEIGHT = 540;

    private final PlayerWrapper mPlayer;
    private final JFrame mWindow = new JFrame("Film");
    private final JButton mButton = new JButton("Pause");
    private final JSlider mSeekBar;
    private final ScreenPanel mPicture;
    private boolean mPlaying;
    private boolean mFollowing; // the player moves the seek bar, not the person
    private int mOldUpdates; // so many may still come from before a seek

    /** Returns when the window has been closed. */
    static void run(ScriptWrapper script) throws InterruptedException {
        try (Screen screen = new Screen(WIDTH, HEIGHT);
                PlayerWrapper player = PlayerWrapper.New()) {
            player.setSurface(screen.getSurface(), PlayerWrapper.FORMAT_RGB888, WIDTH, HEIGHT);
            player.setScript(script);
            CountDownLatch closed = new CountDownLatch(1);
            EventQueue.invokeLater(() -> new Preview(player, screen).open(closed::countDown));
            closed.await();
        }
    }

    static void requireDisplay() throws FilmException {
        try {
            GraphicsEnvironment.getLocalGraphicsEnvironment().getDefaultScreenDevice();
        } catch (HeadlessException | AWTError e) {
            throw new FilmException("There is no display to show a preview on");
        }
    }

    private Preview(PlayerWrapper player, Screen screen) {
        mPlayer = player;
        mSeekBar = new JSlider(0, (int) player.getPlaybackTimeMs() - 1, 0);
        mSeekBar.setUI(new SeekBarUi());
        mSeekBar.addChangeListener(event -> seek());
        mSeekBar.registerKeyboardAction(
                event -> setPlaying(!mPlaying), KeyStroke.getKeyStroke("released SPACE"), JComponent.WHEN_FOCUSED);
        mButton.setPreferredSize(mButton.getPreferredSize()); // that of its longer text
        mButton.addActionListener(event -> setPlaying(!mPlaying));
        mButton.setFocusable(false); // the seek bar has the keyboard, wherever one has clicked

        JPanel controls = new JPanel(new BorderLayout());
        controls.add(mButton, BorderLayout.WEST);
        controls.add(mSeekBar, BorderLayout.CENTER);
        mPicture = new ScreenPanel(screen, WIDTH, HEIGHT);
        mWindow.add(mPicture, BorderLayout.CENTER);
        mWindow.add(controls, BorderLayout.SOUTH);
    }

    private void open(Runnable onClosed) {
        mWindow.setDefaultCloseOperation(JFrame.DISPOSE_ON_CLOSE);
        mWindow.addWindowListener(new WindowAdapter() {
            @Override
            public void windowClosed(WindowEvent event) {
                onClosed.run();
            }

            @Override
            public void windowActivated(WindowEvent event) {
                fitScreen(); // the size of the title bar is known only now
            }
        });
        mWindow.setResizable(false);
        mWindow.pack();
        fitScreen();
        mWindow.setVisible(true);
        mPlayer.setPlayerListener(this);
        setPlaying(true);
    }

    // A small screen has a smaller picture, so that the controls are on it too.
    private void fitScreen() {
        Rectangle usable = GraphicsEnvironment.getLocalGraphicsEnvironment().getMaximumWindowBounds();
        int width = usable.width - (mWindow.getWidth() - mPicture.getWidth());
        int height = usable.height - (mWindow.getHeight() - mPicture.getHeight());
        double scale = Math.min(1, Math.min((double) width / WIDTH, (double) height / HEIGHT));
        mPicture.setPreferredSize(new Dimension((int) (scale * WIDTH), (int) (scale * HEIGHT)));
        mPicture.invalidate(); // or the window keeps its size
        mWindow.pack();
    }

    private void setPlaying(boolean playing) {
        showPlaying(playing);
        if (playing) {
            mOldUpdates = 0; // a film that stands at its end starts anew
            mPlayer.startPlayback();
        } else {
            mPlayer.pausePlayback();
        }
    }

    private void showPlaying(boolean playing) {
        mPlaying = playing;
        mButton.setText(playing ? "Pause" : "Play");
    }

    // Only where the knob is let go: each seek may have a photo to load.
    private void seek() {
        if (!mFollowing && !mSeekBar.getValueIsAdjusting()) {
            mOldUpdates = 30;
            mPlayer.seekToTimeMs(mSeekBar.getValue());
        }
    }

    // As the film ends comes 0, though its last picture stays.
    private void follow(long timeMs) {
        boolean isOld = mOldUpdates-- > 0 && Math.abs(timeMs - mSeekBar.getValue()) > 500;
        if (timeMs > 0 && !isOld && !mSeekBar.getValueIsAdjusting()) {
            mOldUpdates = 0;
            mFollowing = true;
            mSeekBar.setValue((int) timeMs);
            mFollowing = false;
        }
    }

    @Override
    public void onTimeUpdate(long timeMs) {
        EventQueue.invokeLater(() -> follow(timeMs));
    }

    @Override
    public void onComplete() {
        EventQueue.invokeLater(() -> showPlaying(false));
    }

    @Override
    public void onError(String message) {
        System.err.println(message);
    }
}
