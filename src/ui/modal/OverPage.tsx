import { createContext, type ReactNode, useContext, useId, useLayoutEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { Covered } from '#/ui/reader';

interface Place {
  show(id: string, node: ReactNode): void;
  remove(id: string): void;
}

const PlaceContext = createContext<Place | null>(null);

/**
 * Around one page: draws what the page lays over itself, above the page and below everything else in the app. What lies
 * behind is out of a screen reader's reach.
 */
export function PageLayers({ children }: { children: ReactNode }) {
  const [layers, setLayers] = useState<readonly { id: string; node: ReactNode }[]>([]);
  const [place] = useState<Place>(() => ({
    show: (id, node) =>
      setLayers((all) =>
        all.some((layer) => layer.id === id)
          ? all.map((layer) => (layer.id === id ? { id, node } : layer))
          : [...all, { id, node }],
      ),
    remove: (id) => setLayers((all) => all.filter((layer) => layer.id !== id)),
  }));
  return (
    <>
      <PlaceContext value={place}>
        <Covered by={layers.length > 0} style={styles.fill}>
          {children}
        </Covered>
      </PlaceContext>
      {layers.map(({ id, node }, index) => (
        <Covered key={id} by={index < layers.length - 1} style={styles.layer}>
          {/* What a layer lays over itself is part of it. */}
          <PlaceContext value={null}>{node}</PlaceContext>
        </Covered>
      ))}
    </>
  );
}

/**
 * Lies over the page that draws it: a sheet, a viewer. What it says, it says from inside: the component around it is behind
 * it by then.
 */
export function OverPage({ children }: { children: ReactNode }) {
  const place = useContext(PlaceContext);
  const id = useId();
  // Before the next drawing, so that it never shows a moment late.
  useLayoutEffect(() => place?.show(id, children), [place, id, children]);
  useLayoutEffect(() => () => place?.remove(id), [place, id]);
  return place ? null : children;
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
});
