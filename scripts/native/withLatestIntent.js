const { withMainActivity } = require('expo/config-plugins');

const CHANGES = [
  ['import android.os.Build\n', 'import android.content.Intent\n$&'],
  [
    'class MainActivity : ReactActivity() {\n',
    `$&  override fun onNewIntent(intent: Intent) {
    setIntent(intent)
    super.onNewIntent(intent)
  }

`,
  ],
  [
    'super.onCreate(null)',
    `val isFromRecents = (intent.flags and Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0
    if (savedInstanceState != null || isFromRecents) intent = Intent()
    $&`,
  ],
];

/**
 * Android starts an app that it had ended with the link or notification that opened it long ago, and hands over the new
 * one, if any, before the app's script can hear it. The script is to find the new one, and not to join an old call again.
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
