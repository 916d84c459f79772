package app.halvora.backgroundtimer

import android.os.Handler
import android.os.Looper
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

class BackgroundTimerModule : Module() {
  private val handler = Handler(Looper.getMainLooper())
  private var interval = 0L

  private val tick = object : Runnable {
    override fun run() {
      sendEvent("tick", emptyMap<String, Any?>())
      handler.postDelayed(this, interval)
    }
  }

  override fun definition() = ModuleDefinition {
    Name("BackgroundTimer")

    Events("tick")

    // Takes the place of the one before.
    Function("start") { milliseconds: Double ->
      handler.removeCallbacks(tick)
      interval = milliseconds.toLong()
      handler.postDelayed(tick, interval)
    }

    Function("stop") {
      handler.removeCallbacks(tick)
    }

    OnDestroy {
      handler.removeCallbacks(tick)
    }
  }
}
