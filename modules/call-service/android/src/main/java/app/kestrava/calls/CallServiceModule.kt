package app.kestrava.calls

import android.content.Context
import android.content.Intent
import android.media.AudioAttributes
import android.media.MediaPlayer
import android.net.Uri
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** What calls need of the phone and no library offers. Its interface is in `src/platform/native/libraries/callService.ts`. */
class CallServiceModule : Module() {
  private val context: Context
    get() = appContext.reactContext ?: throw Exceptions.ReactContextLost()

  private var ring: MediaPlayer? = null
  private var callSound: CallSound? = null

  override fun definition() = ModuleDefinition {
    Name("CallService")

    AsyncFunction("start") { title: String, channel: String ->
      // An ordinary start, which the app may do while it is in front. The service then puts itself in the foreground.
      context.startService(
        Intent(context, CallService::class.java)
          .putExtra(CallService.TITLE, title)
          .putExtra(CallService.CHANNEL, channel)
      )
      true
    }

    AsyncFunction("setSound") { isLoud: Boolean ->
      val sound = callSound ?: CallSound(context).also { callSound = it }
      sound.set(isLoud)
    }

    AsyncFunction("stop") {
      callSound?.end()
      context.stopService(Intent(context, CallService::class.java))
    }

    AsyncFunction("startRing") { sound: String, isOwnCall: Boolean ->
      stopRing()
      ring = MediaPlayer().apply {
        setAudioAttributes(
          AudioAttributes.Builder()
            .setUsage(
              if (isOwnCall) AudioAttributes.USAGE_VOICE_COMMUNICATION_SIGNALLING
              else AudioAttributes.USAGE_NOTIFICATION_RINGTONE
            )
            .setContentType(AudioAttributes.CONTENT_TYPE_SONIFICATION)
            .build()
        )
        setDataSource(context, Uri.parse("android.resource://${context.packageName}/raw/$sound"))
        isLooping = true
        prepare()
        start()
      }
      true
    }

    AsyncFunction("stopRing") {
      stopRing()
      true
    }

    OnDestroy {
      stopRing()
      callSound?.end()
    }
  }

  private fun stopRing() {
    ring?.release()
    ring = null
  }
}
