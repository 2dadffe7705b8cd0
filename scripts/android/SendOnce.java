package app.kestrava;

import android.content.Context;
import com.facebook.react.modules.network.OkHttpClientProvider;
import java.io.IOException;
import okhttp3.Interceptor;
import okhttp3.MediaType;
import okhttp3.Request;
import okhttp3.RequestBody;
import okhttp3.Response;
import okio.BufferedSink;

/**
 * The HTTP client sends a call again by itself when a used connection breaks before the answer, so that one tap could
 * extend a check-in twice. Calls with this header are sent once: their body says that it can be written only once. As
 * long as nothing has left the phone, the client still tries again.
 */
final class SendOnce implements Interceptor {
  private static final String HEADER = "Kestrava-Send-Once";

  /** Must run before anything asks for the network. */
  static void install(Context context) {
    // Without a cache: no answer stays on the phone.
    OkHttpClientProvider.setOkHttpClientFactory(
        () -> OkHttpClientProvider.createClientBuilder(context, 0).addInterceptor(new SendOnce()).build());
  }

  @Override
  public Response intercept(Chain chain) throws IOException {
    Request request = chain.request();
    if (request.header(HEADER) == null) return chain.proceed(request);
    // A DELETE comes without a body, and there would be nothing to mark.
    RequestBody body = request.body() == null ? RequestBody.create(new byte[0]) : request.body();
    return chain.proceed(
        request.newBuilder().removeHeader(HEADER).method(request.method(), new OneShotBody(body)).build());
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
