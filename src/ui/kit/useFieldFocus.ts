import { useState } from 'react';
import type { TextInputProps } from 'react-native';

type Listeners = Pick<TextInputProps, 'onFocus' | 'onBlur'>;

/** Whether a text field has the focus. The field gets the returned listeners, which call the given ones, too. */
export function useFieldFocus({ onFocus, onBlur }: Listeners): [hasFocus: boolean, listeners: Listeners] {
  const [hasFocus, setFocus] = useState(false);
  return [
    hasFocus,
    {
      onFocus(event) {
        setFocus(true);
        onFocus?.(event);
      },
      onBlur(event) {
        setFocus(false);
        onBlur?.(event);
      },
    },
  ];
}
