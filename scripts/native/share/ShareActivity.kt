package __PACKAGE__

import android.content.Intent
import android.content.pm.PackageManager
import android.net.Uri
import android.os.Bundle
import android.os.Handler
import android.os.Looper
import android.provider.OpenableColumns
import androidx.core.content.IntentCompat
import java.io.File

import com.facebook.react.PackageList
import com.facebook.react.ReactActivity
import com.facebook.react.ReactActivityDelegate
import com.facebook.react.ReactHost
import com.facebook.react.defaults.DefaultNewArchitectureEntryPoint.fabricEnabled
import com.facebook.react.defaults.DefaultReactActivityDelegate
import com.facebook.react.defaults.DefaultReactHost

import expo.modules.ReactActivityDelegateWrapper

/** The window that other apps open to hand something over. */
class ShareActivity : ReactActivity() {
  override fun onCreate(savedInstanceState: Bundle?) {
    openWindows++
    super.onCreate(null)
  }

  override fun getMainComponentName(): String = "__COMPONENT__"

  override fun createReactActivityDelegate(): ReactActivityDelegate =
    ReactActivityDelegateWrapper(
      this,
      BuildConfig.IS_NEW_ARCHITECTURE_ENABLED,
      object : DefaultReactActivityDelegate(this, mainComponentName, fabricEnabled) {
        // A script runtime of its own: the app may stand at another server, and go on there.
        override fun getReactHost(): ReactHost =
          DefaultReactHost.getDefaultReactHost(
            context = applicationContext,
            packageList = PackageList(application).packages,
            jsMainModulePath = ".expo/.virtual-metro-entry",
          )

        override fun getLaunchOptions(): Bundle =
          Bundle().apply { putParcelableArrayList("items", readItems()) }

        override fun onDestroy() {
          super.onDestroy()
          openWindows--
          // The script closes its databases first: what it leaves open stays so, and locked by what was being written.
          Handler(Looper.getMainLooper()).postDelayed({
            // Left alive, the runtime would take the next pressed notification in place of the app.
            if (openWindows == 0) getReactHost().destroy("The share window has closed", null)
          }, 1000)
        }
      },
    )

  /** The way back leads to the app that shares. */
  override fun invokeDefaultOnBackPressed() = finish()

  private fun readItems(): ArrayList<Bundle> {
    val texts = if (intent.action == Intent.ACTION_SEND_MULTIPLE) {
      intent.getCharSequenceArrayListExtra(Intent.EXTRA_TEXT).orEmpty()
    } else {
      listOfNotNull(intent.getCharSequenceExtra(Intent.EXTRA_TEXT))
    }
    val files = if (intent.action == Intent.ACTION_SEND_MULTIPLE) {
      IntentCompat.getParcelableArrayListExtra(intent, Intent.EXTRA_STREAM, Uri::class.java).orEmpty()
    } else {
      listOfNotNull(IntentCompat.getParcelableExtra(intent, Intent.EXTRA_STREAM, Uri::class.java))
    }
    val others = files.filterNot(::isPrivate)
    return ArrayList(texts.map { item("text", it.toString()) } + others.map { item("media", it.toString(), nameOf(it)) })
  }

  /** Another app may name what only this one can read, and the user would send it without knowing. */
  private fun isPrivate(file: Uri): Boolean =
    if (file.scheme.equals("content", ignoreCase = true)) {
      // Before an "@" may stand which of the phone's users it belongs to.
      val provider = file.authority.orEmpty().substringAfterLast('@')
      ownProviders.any { it.equals(provider, ignoreCase = true) }
    } else {
      File(file.path.orEmpty()).canonicalFile.startsWith(File(applicationInfo.dataDir).canonicalFile)
    }

  /** The libraries bring theirs, each with one name or more. */
  private val ownProviders by lazy {
    packageManager.getPackageInfo(packageName, PackageManager.GET_PROVIDERS).providers.orEmpty()
      .flatMap { it.authority.orEmpty().split(';') }
  }

  private fun item(type: String, value: String, name: String? = null) =
    Bundle().apply {
      putString("type", type)
      putString("value", value)
      if (name != null) putString("name", name)
    }

  private fun nameOf(file: Uri): String? =
    try {
      contentResolver.query(file, arrayOf(OpenableColumns.DISPLAY_NAME), null, null, null)?.use {
        if (it.moveToFirst()) it.getString(0) else null
      }
    } catch (error: Exception) {
      null
    } ?: file.lastPathSegment

  private companion object {
    /** They share one runtime, and the next may open before the last is gone. */
    var openWindows = 0
  }
}
