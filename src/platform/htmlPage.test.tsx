import { render } from '@testing-library/react-native';
import { HtmlPage } from './htmlPage';

test('a page speaks to the app only where the app listens, and reads no files', () => {
  const propsOf = (onMessage?: (text: string) => void) =>
    render(<HtmlPage html="" title="" background="" onMessage={onMessage} />).UNSAFE_getByType('WebView' as never)
      .props;
  expect(propsOf()).toMatchObject({ allowFileAccess: false, onMessage: undefined });

  const heard = jest.fn();
  propsOf(heard).onMessage({ nativeEvent: { data: 'text' } });
  expect(heard).toHaveBeenCalledWith('text');
});
