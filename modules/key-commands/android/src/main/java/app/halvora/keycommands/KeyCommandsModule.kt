package app.halvora.keycommands

import android.view.KeyEvent
import android.view.KeyboardShortcutGroup
import android.view.Menu
import android.view.Window
import android.view.inputmethod.BaseInputConnection
import expo.modules.kotlin.functions.Queues
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import java.lang.ref.WeakReference

class KeyCommandsModule : Module() {
  private var commands: List<KeyCommand> = emptyList()
  private var window = WeakReference<Window>(null)
  private var taken: KeyEvent? = null

  override fun definition() = ModuleDefinition {
    Name("KeyCommands")

    Events("press")

    AsyncFunction("listen") { commands: List<KeyCommand> ->
      this@KeyCommandsModule.commands = commands
      watchWindow()
    }.runOnQueue(Queues.MAIN)

    AsyncFunction("giveBack") { time: Double ->
      giveBack(time.toLong())
    }.runOnQueue(Queues.MAIN)

    // The system may have made the window anew.
    OnActivityEntersForeground {
      watchWindow()
    }

    // The window outlives a restart of the app's script.
    OnDestroy {
      commands = emptyList()
    }
  }

  private fun watchWindow() {
    val current = appContext.currentActivity?.window ?: return
    if (commands.isEmpty() || current === window.get()) return
    window = WeakReference(current)
    current.callback = KeyWatcher(current.callback ?: return)
  }

  /** The app's script can't be waited for: a press it has no use for comes back, and then takes its usual way. */
  private fun giveBack(time: Long) {
    val event = taken?.takeIf { it.eventTime == time } ?: return
    val view = window.get()?.decorView ?: return
    BaseInputConnection(view, false).sendKeyEvent(event)
  }

  private fun take(event: KeyEvent): Boolean {
    val isBack = event.eventTime == taken?.eventTime
    if (isBack || event.action != KeyEvent.ACTION_DOWN) return false
    // The text field itself answers Return, and other fields and buttons have their own use for it.
    if (event.keyCode == KeyEvent.KEYCODE_ENTER) return false
    val command = commands.find { it.isMeant(event) } ?: return false
    taken = event
    sendEvent(
      "press",
      mapOf(
        "input" to command.input,
        "command" to command.command,
        "alternate" to command.alternate,
        "time" to event.eventTime.toDouble()
      )
    )
    return true
  }

  /** Is asked before any view, but after the input method, which so keeps the keys it composes with. */
  private inner class KeyWatcher(private val next: Window.Callback) : Window.Callback by next {
    override fun dispatchKeyEvent(event: KeyEvent): Boolean = take(event) || next.dispatchKeyEvent(event)

    override fun onProvideKeyboardShortcuts(data: MutableList<KeyboardShortcutGroup>, menu: Menu?, deviceId: Int) {
      next.onProvideKeyboardShortcuts(data, menu, deviceId)
      val items = commands.mapNotNull { it.describe() }
      val app = window.get()?.context?.run { applicationInfo.loadLabel(packageManager) }
      if (items.isNotEmpty()) data.add(KeyboardShortcutGroup(app, items))
    }

    // What has a body in the interface is not passed on by itself.
    override fun onPointerCaptureChanged(hasCapture: Boolean) = next.onPointerCaptureChanged(hasCapture)
  }
}
