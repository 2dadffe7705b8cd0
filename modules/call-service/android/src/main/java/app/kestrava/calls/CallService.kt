package app.kestrava.calls

import android.app.Notification
import android.app.PendingIntent
import android.app.Service
import android.content.Intent
import android.os.IBinder
import androidx.core.app.NotificationCompat

/**
 * Runs for as long as a call does. Without a service that says that it needs the microphone, Android gives an app silence
 * as soon as it is left. `scripts/callService.ts` declares this one.
 */
class CallService : Service() {
  override fun onBind(intent: Intent?): IBinder? = null

  override fun onStartCommand(intent: Intent?, flags: Int, startId: Int): Int {
    try {
      startForeground(NOTIFICATION, notificationFor(intent))
    } catch (refused: RuntimeException) {
      // The app was left before the service began. The call goes on, and is silent until the app is opened again.
      stopSelf()
    }
    return START_NOT_STICKY
  }

  /** The app was swiped away, and the call with it. */
  override fun onTaskRemoved(rootIntent: Intent?) = stopSelf()

  private fun notificationFor(intent: Intent?): Notification {
    val openApp = packageManager.getLaunchIntentForPackage(packageName)?.let {
      PendingIntent.getActivity(this, 0, it, PendingIntent.FLAG_IMMUTABLE)
    }
    return NotificationCompat.Builder(this, intent?.getStringExtra(CHANNEL) ?: "")
      .setContentTitle(intent?.getStringExtra(TITLE))
      .setSmallIcon(resources.getIdentifier("notification_icon", "drawable", packageName))
      .setContentIntent(openApp)
      .setOngoing(true)
      .build()
  }

  companion object {
    const val CHANNEL = "channel"
    const val TITLE = "title"
    private const val NOTIFICATION = 1
  }
}
