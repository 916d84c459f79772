package app.halvora.keycommands

import android.view.KeyEvent
import android.view.KeyboardShortcutInfo
import expo.modules.kotlin.records.Field
import expo.modules.kotlin.records.Record

private val KEYS: Map<String, Int> =
  ('a'..'z').associate { "$it" to KeyEvent.KEYCODE_A + (it - 'a') } +
    ('0'..'9').associate { "$it" to KeyEvent.KEYCODE_0 + (it - '0') } +
    mapOf(
      "[" to KeyEvent.KEYCODE_LEFT_BRACKET,
      "]" to KeyEvent.KEYCODE_RIGHT_BRACKET,
      ";" to KeyEvent.KEYCODE_SEMICOLON,
      "`" to KeyEvent.KEYCODE_GRAVE,
      "\t" to KeyEvent.KEYCODE_TAB,
      "\r" to KeyEvent.KEYCODE_ENTER,
      "ArrowUp" to KeyEvent.KEYCODE_DPAD_UP,
      "ArrowDown" to KeyEvent.KEYCODE_DPAD_DOWN,
      "↑" to KeyEvent.KEYCODE_DPAD_UP
    )

class KeyCommand : Record {
  @Field
  var input: String = ""

  @Field
  var command: Boolean = false

  @Field
  var alternate: Boolean = false

  @Field
  var title: String? = null

  /** By the key's place: what it types changes with Alt. */
  fun isMeant(event: KeyEvent): Boolean =
    KEYS[input] == event.keyCode &&
      (event.isCtrlPressed || event.isMetaPressed) == command &&
      event.isAltPressed == alternate &&
      !event.isShiftPressed

  /** For the system's list of commands, where one that stands for several keys shows the first of them. */
  fun describe(): KeyboardShortcutInfo? {
    val key = KEYS[input] ?: KEYS[input.take(1)] ?: return null
    val modifiers = (if (command) KeyEvent.META_CTRL_ON else 0) or (if (alternate) KeyEvent.META_ALT_ON else 0)
    return title?.let { KeyboardShortcutInfo(it, key, modifiers) }
  }
}
