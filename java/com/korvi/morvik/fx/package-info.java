/**
 * The scene layer. An {@link FxViewObject} shows {@link FxScene}s on a surface. What an application changes in a scene
 * are its controls, which it finds by their names: texts and images, timelines that play their markers, and containers
 * that take another scene, such as a row of a list. An {@link IFxAnimation} plays by itself, or follows a finger by
 * its percentage.
 */
package com.korvi.morvik.fx;
