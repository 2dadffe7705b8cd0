import { render } from '@testing-library/react-native';
import { createRef } from 'react';
import { BackHandler } from 'react-native';
import { WebView } from 'react-native-webview';
import { HtmlPage } from './htmlPage';
import { WebPage, Website } from './webPage';
import type { WebsiteHandle } from './webPage.types';

const mockGoBack = jest.fn();
jest.mock('react-native-webview', () => {
  const { useImperativeHandle } = jest.requireActual('react');
  return {
    WebView: function WebView({ ref }: { ref?: object }) {
      useImperativeHandle(ref, () => ({ goBack: mockGoBack }));
      return null;
    },
  };
});

const URL = 'https://kestrava.example/turnstile.html';

test('only the page itself is shown and heard', () => {
  const heard: string[] = [];
  const { UNSAFE_getByType } = render(<WebPage url={URL} onMessage={(text) => heard.push(text)} onFail={() => {}} />);
  const { props } = UNSAFE_getByType(WebView);

  const loads = (url: string, isTopFrame?: boolean) => props.onShouldStartLoadWithRequest({ url, isTopFrame });
  expect(loads(URL)).toBe(true);
  expect(loads('https://widget.example/frame', false)).toBe(true);
  for (const url of [
    'https://kestrava.example/other',
    'https://elsewhere.example/',
    'tel:999',
    `${URL}.evil.example`,
  ]) {
    expect(loads(url)).toBe(false);
  }

  const elsewhere = ['https://widget.example', 'https://kestrava.example.evil.example', 'null'];
  for (const url of [...elsewhere, 'https://kestrava.example', URL]) {
    props.onMessage({ nativeEvent: { url, data: url } });
  }
  expect(heard).toEqual(['https://kestrava.example', URL]);
});

test('the back button goes back on a web site while there is a way, and only on the screen in front', () => {
  const press = jest.spyOn(BackHandler, 'addEventListener');
  const site = createRef<WebsiteHandle>();
  const screen = (inFront: boolean) => <Website ref={site} url={URL} isPrivate takesBackButton={inFront} />;
  const { UNSAFE_getByType, rerender } = render(screen(true));
  const { props } = UNSAFE_getByType(WebView);
  const back = () => press.mock.calls[0]?.[1]({} as never);

  expect(props).toMatchObject({ incognito: true, cacheEnabled: false, thirdPartyCookiesEnabled: false });
  expect(back()).toBe(false);
  props.onNavigationStateChange?.({ canGoBack: true } as never);
  expect(back()).toBe(true);
  expect(site.current?.goBack()).toBe(true);
  expect(mockGoBack).toHaveBeenCalledTimes(2);

  rerender(screen(false));
  expect(back()).toBe(false);
});

test('a page that may not speak to the app gets no message channel', () => {
  const channel = (onMessage?: (text: string) => void) =>
    render(<HtmlPage html="<p>" title="Guide" background="#000" onMessage={onMessage} />).UNSAFE_getByType(WebView)
      .props.onMessage;
  expect(channel()).toBeUndefined();
  expect(channel(() => {})).toBeDefined();
});
