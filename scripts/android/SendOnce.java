package app.kestrava;

import android.content.Context;
import android.os.PowerManager;
import com.facebook.react.modules.network.NetworkingModule;
import com.facebook.react.modules.network.OkHttpClientProvider;
import com.facebook.react.modules.websocket.WebSocketModule;
import java.io.IOException;
import java.util.concurrent.TimeUnit;
import okhttp3.Call;
import okhttp3.Dispatcher;
import okhttp3.EventListener;
import okhttp3.Interceptor;
import okhttp3.MediaType;
import okhttp3.OkHttpClient;
import okhttp3.Request;
import okhttp3.RequestBody;
import okhttp3.Response;
import okio.BufferedSink;

/**
 * The phone's HTTP client, and how it sends what must arrive only once.
 *
 * <p>By itself it sends a call again when a used connection breaks before the answer, so that one tap could extend a
 * check-in twice. Calls with this header are sent once: their body says that it can be written only once. As long as
 * nothing has left the phone, the client still tries again.
 */
final class SendOnce implements Interceptor {
  private static final String HEADER = "Kestrava-Send-Once";

  /** How many milliseconds a call may take, its whole answer included. */
  private static final String LIMIT_HEADER = "Kestrava-Time-Limit";

  /** A host may have several addresses, which are tried in turn: without a limit one that is silent hides the others. */
  private static final int CONNECT_SECONDS = 5;

  /**
   * All calls to a host share one connection. Where it has died without a word, each new call would wait on it in vain, an
   * alarm too: it is given up when it leaves a ping unanswered for so long.
   */
  private static final int PING_SECONDS = 5;

  /** The same for web sockets. On a slow line a ping waits behind their large messages. */
  private static final int SOCKET_PING_SECONDS = 60;

  /** Must run before anything asks for the network. */
  static void install(Context context) {
    OkHttpClientProvider.setOkHttpClientFactory(() -> createClient(context));
    WebSocketModule.setCustomClientBuilder(sockets -> sockets.pingInterval(SOCKET_PING_SECONDS, TimeUnit.SECONDS));
    // Uploads have a time limit of their own, and would hold up a ping even longer.
    NetworkingModule.setCustomClientBuilder(uploads -> uploads.pingInterval(0, TimeUnit.SECONDS));
  }

  private static OkHttpClient createClient(Context context) {
    // Otherwise a sixth call to the same host, such as an alarm, waits until one of five has ended.
    Dispatcher dispatcher = new Dispatcher();
    dispatcher.setMaxRequestsPerHost(dispatcher.getMaxRequests());
    // Without a cache: no answer stays on the phone.
    return OkHttpClientProvider.createClientBuilder(context, 0)
        .dispatcher(dispatcher)
        .connectTimeout(CONNECT_SECONDS, TimeUnit.SECONDS)
        .pingInterval(PING_SECONDS, TimeUnit.SECONDS)
        .eventListener(new TimeLimit(context))
        .addInterceptor(new SendOnce())
        .build();
  }

  @Override
  public Response intercept(Chain chain) throws IOException {
    Request request = chain.request();
    Request.Builder sent = request.newBuilder().removeHeader(HEADER).removeHeader(LIMIT_HEADER);
    if (request.header(HEADER) != null) {
      // A DELETE comes without a body, and there would be nothing to mark.
      RequestBody body = request.body() == null ? RequestBody.create(new byte[0]) : request.body();
      sent.method(request.method(), new OneShotBody(body));
    }
    return chain.proceed(sent.build());
  }

  /** The script's own timers stand still while the phone is locked, and this client's while it sleeps. */
  private static final class TimeLimit extends EventListener {
    private final PowerManager.WakeLock awake;

    TimeLimit(Context context) {
      PowerManager power = (PowerManager) context.getSystemService(Context.POWER_SERVICE);
      awake = power.newWakeLock(PowerManager.PARTIAL_WAKE_LOCK, "kestrava:call");
      awake.setReferenceCounted(false);
    }

    @Override
    public void callStart(Call call) {
      String limit = call.request().header(LIMIT_HEADER);
      if (limit == null) return;
      call.timeout().timeout(Long.parseLong(limit), TimeUnit.MILLISECONDS);
      awake.acquire(Long.parseLong(limit));
    }
  }

  private static final class OneShotBody extends RequestBody {
    private final RequestBody body;

    OneShotBody(RequestBody body) {
      this.body = body;
    }

    @Override
    public boolean isOneShot() {
      return true;
    }

    @Override
    public MediaType contentType() {
      return body.contentType();
    }

    @Override
    public long contentLength() throws IOException {
      return body.contentLength();
    }

    @Override
    public void writeTo(BufferedSink sink) throws IOException {
      body.writeTo(sink);
    }
  }
}
