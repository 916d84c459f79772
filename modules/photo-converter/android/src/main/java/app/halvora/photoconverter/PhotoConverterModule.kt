package app.halvora.photoconverter

import android.graphics.Bitmap
import android.graphics.ImageDecoder
import android.net.Uri
import android.os.Build
import expo.modules.kotlin.functions.Coroutine
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import java.io.File
import java.io.FileOutputStream
import kotlinx.coroutines.Dispatchers
import kotlinx.coroutines.withContext

private const val QUALITY = 90

class PhotoConverterModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("PhotoConverter")

    // Answers the size of the picture, upright, or nothing where the system can't read it.
    AsyncFunction("toJpeg") Coroutine { source: Uri, target: Uri ->
      withContext(Dispatchers.IO) { convert(File(source.path!!), File(target.path!!)) }
    }
  }

  private fun convert(source: File, target: File): Map<String, Int>? {
    if (Build.VERSION.SDK_INT < Build.VERSION_CODES.P) return null
    val picture = ImageDecoder.decodeBitmap(ImageDecoder.createSource(source)) { decoder, _, _ ->
      // Pictures in the graphics memory are slow to read.
      decoder.allocator = ImageDecoder.ALLOCATOR_SOFTWARE
    }
    try {
      // A full disk is only answered, not thrown: half a photo must not pass for the whole.
      val isWhole = FileOutputStream(target).use { picture.compress(Bitmap.CompressFormat.JPEG, QUALITY, it) }
      return if (isWhole) mapOf("width" to picture.width, "height" to picture.height) else null
    } finally {
      picture.recycle()
    }
  }
}
