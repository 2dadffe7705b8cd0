package app.kestrava.calls

import android.content.Context
import android.media.AudioDeviceCallback
import android.media.AudioDeviceInfo
import android.media.AudioManager
import android.os.Build
import android.os.PowerManager
import androidx.annotation.RequiresApi

/**
 * The phone's sound while people talk: it comes out at the ear or aloud, a headset takes the earpiece's part, and music
 * stays silent until the call ends. With the phone at the ear the screen is off, so that a cheek presses nothing.
 */
@Suppress("DEPRECATION")
internal class CallSound(context: Context) : AudioDeviceCallback() {
  private val audio = context.getSystemService(Context.AUDIO_SERVICE) as AudioManager
  private val screenOffAtEar = (context.getSystemService(Context.POWER_SERVICE) as PowerManager)
    .newWakeLock(PowerManager.PROXIMITY_SCREEN_OFF_WAKE_LOCK, "kestrava:ear")
  private val focus = AudioManager.OnAudioFocusChangeListener { }

  private var isUp = false
  private var isLoud = false
  private var hasStartedBluetooth = false

  @Synchronized
  fun set(onLoudspeaker: Boolean) {
    isLoud = onLoudspeaker
    if (!isUp) {
      isUp = true
      audio.requestAudioFocus(focus, AudioManager.STREAM_VOICE_CALL, AudioManager.AUDIOFOCUS_GAIN_TRANSIENT)
      audio.registerAudioDeviceCallback(this, null)
      // Without it many phones take no echo out of what the microphone hears.
      audio.mode = AudioManager.MODE_IN_COMMUNICATION
    }
    audio.isSpeakerphoneOn = isLoud
    choose()
  }

  @Synchronized
  fun end() {
    if (!isUp) return
    isUp = false
    choose()
    audio.isSpeakerphoneOn = false
    if (Build.VERSION.SDK_INT >= Build.VERSION_CODES.S) audio.clearCommunicationDevice()
    audio.mode = AudioManager.MODE_NORMAL
    audio.unregisterAudioDeviceCallback(this)
    audio.abandonAudioFocus(focus)
  }

  override fun onAudioDevicesAdded(devices: Array<AudioDeviceInfo>) = choose()

  override fun onAudioDevicesRemoved(devices: Array<AudioDeviceInfo>) = choose()

  @Synchronized
  private fun choose() {
    val isQuiet = isUp && !isLoud
    val hasHeadset =
      if (Build.VERSION.SDK_INT >= Build.VERSION_CODES.S) useHeadset(isQuiet) else useHeadsetBeforeAndroid12(isQuiet)
    val isAtEar = isQuiet && !hasHeadset
    if (isAtEar == screenOffAtEar.isHeld) return
    if (isAtEar) screenOffAtEar.acquire() else screenOffAtEar.release(PowerManager.RELEASE_FLAG_WAIT_FOR_NO_PROXIMITY)
  }

  @RequiresApi(Build.VERSION_CODES.S)
  private fun useHeadset(isWanted: Boolean): Boolean {
    if (!isWanted) return false
    val builtIn = listOf(AudioDeviceInfo.TYPE_BUILTIN_EARPIECE, AudioDeviceInfo.TYPE_BUILTIN_SPEAKER)
    val headset = audio.availableCommunicationDevices.firstOrNull { it.type !in builtIn }
    return headset != null && audio.setCommunicationDevice(headset)
  }

  /** Headphones with a wire are chosen by the phone itself. */
  private fun useHeadsetBeforeAndroid12(isWanted: Boolean): Boolean {
    val outputs = audio.getDevices(AudioManager.GET_DEVICES_OUTPUTS).map { it.type }
    val usesBluetooth = isWanted && AudioDeviceInfo.TYPE_BLUETOOTH_SCO in outputs
    if (usesBluetooth != hasStartedBluetooth) {
      hasStartedBluetooth = usesBluetooth
      if (usesBluetooth) audio.startBluetoothSco() else audio.stopBluetoothSco()
      audio.isBluetoothScoOn = usesBluetooth
    }
    val wired = listOf(
      AudioDeviceInfo.TYPE_WIRED_HEADSET,
      AudioDeviceInfo.TYPE_WIRED_HEADPHONES,
      AudioDeviceInfo.TYPE_USB_HEADSET
    )
    return usesBluetooth || outputs.any { it in wired }
  }
}
