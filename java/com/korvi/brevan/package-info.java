/**
 * What an application implements for the highlight engine: its photos, videos and music, and its listeners. The engine
 * itself is in {@link com.korvi.brevan.engine}. Times are in milliseconds.
 *
 * <p>The engine calls these on any of its threads. What they throw is logged and goes no further.
 */
package com.korvi.brevan;
