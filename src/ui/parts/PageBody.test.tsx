import { fireEvent, render, screen } from '@testing-library/react-native';
import { createRef } from 'react';
import { Keyboard, type ScrollView, Text } from 'react-native';
import { PageBody } from './PageBody';

test.each([
  ['while somebody types', true, 40],
  ['while a page is read, which stays at its beginning', false, undefined],
])('a footer that grows %s', (_, isTyping, scrolledTo) => {
  jest.spyOn(Keyboard, 'isVisible').mockReturnValue(isTyping);
  const scroll = createRef<ScrollView>();
  render(<PageBody scrollRef={scroll} footer={<Text>Save</Text>} />);
  const scrollTo = jest.fn();
  scroll.current = { scrollTo } as unknown as ScrollView;
  for (const height of [60, 100])
    fireEvent(screen.getByText('Save'), 'layout', { nativeEvent: { layout: { height } } });
  expect(scrollTo.mock.lastCall?.[0].y).toBe(scrolledTo);
});
