/**
 * The highlight engine. A {@link ThemeManagerWrapper} reads the themes and their music, a {@link GeneratorWrapper}
 * turns photos and videos into a {@link ScriptWrapper}, and that is played by a {@link PlayerWrapper} or written to a
 * file by an {@link ExporterWrapper}.
 */
package com.korvi.brevan.engine;
