package app.halvora.lostconnections

import android.content.Context
import android.os.SystemClock
import com.facebook.react.modules.network.OkHttpClientProvider
import java.io.File
import java.util.WeakHashMap
import java.util.concurrent.TimeUnit
import kotlin.concurrent.thread
import okhttp3.Call
import okhttp3.Connection
import okhttp3.EventListener
import okhttp3.internal.connection.RealConnection

/**
 * Those by which the app's calls and pictures go. The network library keeps each for the next call, also one that died in a hole
 * in the line, and what takes that waits for minutes. Sockets, uploads and downloads have others, which are not known here.
 */
object Connections : EventListener() {
  /** When each was first used. */
  private val known = WeakHashMap<Connection, Long>()

  /** To be called before anything uses the network. */
  fun watch(context: Context) {
    // Each client needs cookies of its own. None has a cache: the server's answers would still be there after a logout.
    OkHttpClientProvider.setOkHttpClientFactory {
      OkHttpClientProvider.createClientBuilder()
        .connectTimeout(15, TimeUnit.SECONDS)
        .eventListener(this)
        .build()
    }
    // The cache that earlier versions had.
    thread { File(context.cacheDir, "http-cache").deleteRecursively() }
  }

  @Synchronized
  override fun connectionAcquired(call: Call, connection: Connection) {
    known.putIfAbsent(connection, SystemClock.uptimeMillis())
  }

  /**
   * Ends those that were there already so many milliseconds ago. The library asks anew for what waits for an answer on one, and
   * the app for a picture that was half there.
   */
  @Synchronized
  fun closeOlder(age: Long) {
    val time = SystemClock.uptimeMillis() - age
    // To close it in order, one would have to write to it.
    for ((connection, since) in known) if (since < time) (connection as RealConnection).cancel()
  }
}
