import { useState } from 'react';
import type { ScrollViewProps } from 'react-native';

/** Less than this is the free space at a page's end. */
const NOTHING = 28;

/** Whether a scrolling page goes on below what is seen of it. */
export function useHiddenBelow() {
  const [height, setHeight] = useState(0);
  const [content, setContent] = useState(0);
  const [offset, setOffset] = useState(0);
  const watch: ScrollViewProps = {
    onLayout: ({ nativeEvent }) => setHeight(nativeEvent.layout.height),
    onContentSizeChange: (_, length) => setContent(length),
    onScroll: ({ nativeEvent }) => setOffset(nativeEvent.contentOffset.y),
    scrollEventThrottle: 100,
  };
  return { isHidden: height > 0 && content - offset - height > NOTHING, watch };
}
