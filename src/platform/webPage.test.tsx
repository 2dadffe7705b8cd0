import { render } from '@testing-library/react-native';
import { WebPage } from './webPage';

const URL = 'https://kestrava.example/turnstile.html';

test('only the page itself is shown and heard', () => {
  const heard: string[] = [];
  const { UNSAFE_getByType } = render(<WebPage url={URL} onMessage={(text) => heard.push(text)} onFail={() => {}} />);
  const { props } = UNSAFE_getByType('WebView' as never);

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
