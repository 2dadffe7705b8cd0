import { createContext, type ReactNode, useContext, useState } from 'react';

interface ReadingView {
  /** The handbook's reader is open and wants the whole screen. */
  readingOverlayOpen: boolean;
  setReadingOverlayOpen(isOpen: boolean): void;
}

const ReadingViewContext = createContext<ReadingView>({ readingOverlayOpen: false, setReadingOverlayOpen: () => {} });

export const useReadingView = () => useContext(ReadingViewContext);

export function ReadingViewProvider({ children }: { children: ReactNode }) {
  const [readingOverlayOpen, setReadingOverlayOpen] = useState(false);
  return <ReadingViewContext value={{ readingOverlayOpen, setReadingOverlayOpen }}>{children}</ReadingViewContext>;
}
