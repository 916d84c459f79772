const { withMainActivity } = require('expo/config-plugins');

const CHANGES = [
  ['import android.os.Build\n', 'import android.content.Intent\n$&'],
  [
    'class MainActivity : ReactActivity() {\n',
    `$&  override fun onNewIntent(intent: Intent) {
    setIntent(intent)
    dropForeignExtras()
    super.onNewIntent(intent)
  }

  private fun dropForeignExtras() {
    // They would speak in place of the system.
    intent.removeExtra(Intent.EXTRA_REFERRER)
    intent.removeExtra(Intent.EXTRA_REFERRER_NAME)
    if (referrer?.host != packageName) intent.replaceExtras(Bundle())
  }

`,
  ],
  [
    'super.onCreate(null)',
    `val isFromRecents = (intent.flags and Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0
    if (savedInstanceState != null || isFromRecents) intent = Intent()
    dropForeignExtras()
    $&`,
  ],
];

/**
 * Android starts an app that it had ended with the link or notification that opened it long ago, and hands over the new
 * one, if any, before the app's script can hear it. The script is to find the new one, and not to join an old call again.
 *
 * What a pressed notification says lies in the extras. Any app can start this one with extras of its own, which must not pass
 * for a notification; those of a real one come from this app, on whose behalf the system sends them.
 */
module.exports = function withLatestIntent(config) {
  return withMainActivity(config, (mod) => {
    for (const [before, after] of CHANGES) {
      if (!mod.modResults.contents.includes(before)) {
        throw new Error(`The native template no longer holds: ${before}`);
      }
      mod.modResults.contents = mod.modResults.contents.replace(before, after);
    }
    return mod;
  });
};
