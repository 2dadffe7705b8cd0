package app.kestrava;

import android.app.Notification;
import android.app.NotificationManager;
import android.content.BroadcastReceiver;
import android.content.Context;
import android.content.Intent;
import android.media.AudioAttributes;
import android.media.AudioManager;
import android.os.Handler;
import android.os.Looper;
import android.os.PowerManager;
import android.os.Vibrator;
import android.service.notification.StatusBarNotification;
import java.util.Arrays;
import java.util.Comparator;

/** Hears of each push beside the push library, and does for alarms and calls what that leaves out. */
public final class UrgentPushes extends BroadcastReceiver {
  /** Nothing else keeps the phone awake until the script has loaded, which makes a call ring. */
  private static final int AWAKE_MS = 10_000;

  /** A sound within a second of the app's last one is left out. */
  private static final int NEXT_SOUND_MS = 2000;

  /** A notification that was shown before belongs to an earlier push. */
  private static final int NEW_MS = 10_000;

  /** A pause before each pulse, in milliseconds. */
  private static final long[] PULSES = {0, 1200, 800, 1200, 800, 1200, 800, 1200};

  /** Android shows only so many notifications of an app, at least 25: the next one is left out, even an alarm. */
  private static final int MOST_SHOWN = 15;

  @Override
  public void onReceive(Context context, Intent push) {
    makeRoom((NotificationManager) context.getSystemService(Context.NOTIFICATION_SERVICE));
    boolean isAlarm = "alarm".equals(push.getStringExtra("type"));
    if (!isAlarm && !push.hasExtra("call_id")) return;
    PowerManager power = (PowerManager) context.getSystemService(Context.POWER_SERVICE);
    power.newWakeLock(PowerManager.PARTIAL_WAKE_LOCK, "kestrava:push").acquire(AWAKE_MS);
    if (!isAlarm) return;
    String tag = "alarm " + push.getStringExtra("alarm_id");
    new Handler(Looper.getMainLooper()).postDelayed(() -> soundAgain(context, tag), NEXT_SOUND_MS);
  }

  /** Takes away the oldest ordinary notifications: each stays until somebody taps or clears it. */
  private static void makeRoom(NotificationManager manager) {
    StatusBarNotification[] shown = manager.getActiveNotifications();
    if (shown.length < MOST_SHOWN) return;
    Arrays.stream(shown)
      .filter(one -> "general".equals(one.getNotification().getChannelId()))
      .sorted(Comparator.comparingLong(StatusBarNotification::getPostTime))
      .limit(shown.length - MOST_SHOWN + 1)
      .forEach(old -> manager.cancel(old.getTag(), old.getId()));
  }

  /**
   * From Android 16 on, notifications that follow each other are quiet or silent, unless they say that they are alarms. A
   * push cannot say so. In front the app may have kept this one silent: then an earlier notification must not sound, either.
   */
  private static void soundAgain(Context context, String tag) {
    NotificationManager manager = (NotificationManager) context.getSystemService(Context.NOTIFICATION_SERVICE);
    for (StatusBarNotification shown : manager.getActiveNotifications()) {
      if (!tag.equals(shown.getTag()) || System.currentTimeMillis() - shown.getPostTime() > NEW_MS) continue;
      Notification alarm = shown.getNotification();
      alarm.category = Notification.CATEGORY_ALARM;
      manager.notify(tag, shown.getId(), alarm);
      vibrateInCall(context);
    }
  }

  /** While somebody talks, Android gives a notification a soft tone at most, and no vibration. */
  private static void vibrateInCall(Context context) {
    AudioManager audio = (AudioManager) context.getSystemService(Context.AUDIO_SERVICE);
    if (audio.getMode() == AudioManager.MODE_NORMAL) return;
    Vibrator vibrator = (Vibrator) context.getSystemService(Context.VIBRATOR_SERVICE);
    vibrator.vibrate(PULSES, -1, new AudioAttributes.Builder().setUsage(AudioAttributes.USAGE_ALARM).build());
  }
}
