package app.kestrava;

import android.graphics.Bitmap;
import android.webkit.PermissionRequest;
import android.webkit.WebChromeClient;
import com.facebook.react.ReactPackage;
import com.facebook.react.bridge.ReactApplicationContext;
import com.facebook.react.uimanager.ViewManager;
import com.reactnativecommunity.webview.RNCWebChromeClient;
import com.reactnativecommunity.webview.RNCWebView;
import com.reactnativecommunity.webview.RNCWebViewManager;
import com.reactnativecommunity.webview.RNCWebViewWrapper;
import java.util.Collections;
import java.util.List;

/**
 * Takes the place of the web view library's own views: their pages get neither camera nor microphone. The library gives
 * every page, without a question, what the app itself may use.
 */
final class WebPages implements ReactPackage {
  @Override
  public List<ViewManager> createViewManagers(ReactApplicationContext context) {
    return Collections.singletonList(new Manager());
  }

  private static final class Manager extends RNCWebViewManager {
    /** Runs after the library has set up its own client, and before the page loads. */
    @Override
    protected void onAfterUpdateTransaction(RNCWebViewWrapper view) {
      RNCWebView page = view.getWebView();
      WebChromeClient client = page.getWebChromeClient();
      if (!(client instanceof Client)) page.setWebChromeClient(new Client(page, client));
      super.onAfterUpdateTransaction(view);
    }
  }

  private static final class Client extends RNCWebChromeClient {
    private final WebChromeClient ofLibrary;

    Client(RNCWebView page, WebChromeClient ofLibrary) {
      super(page);
      this.ofLibrary = ofLibrary;
    }

    @Override
    public void onPermissionRequest(PermissionRequest request) {
      request.deny();
    }

    @Override
    public Bitmap getDefaultVideoPoster() {
      return ofLibrary.getDefaultVideoPoster();
    }
  }
}
