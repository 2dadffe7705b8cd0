import { createContext, type ReactNode, useContext, useEffect, useId, useLayoutEffect, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { onTopmostBackPress } from '#/platform/backButton';
import { outOfReach } from '#/platform/covered';
import { followFocus } from '#/platform/screenReader';
import { ignoreSecondTaps } from '#/platform/touch';
import { Covered, InSight } from '#/ui/reader';
import { FadingLayer } from './entrance';

interface ModalLayer {
  id: string;
  node: ReactNode;
  onRequestClose?: () => void;
  /** Alerts stand above every other layer, whenever either was presented. */
  isAlert: boolean;
  /** Fading out; touches are ignored. */
  isLeaving?: boolean;
}

interface LayerHost {
  present(layer: ModalLayer): void;
  /** Lets it fade out. */
  dismiss(id: string): void;
  /** Takes it away at once. */
  remove(id: string): void;
  /** Takes it away once it has faded out, unless it was presented anew in that moment. */
  removeLeft(id: string): void;
  setWaiting(isWaiting: boolean): void;
}

const LayerHostContext = createContext<LayerHost | null>(null);

/** Draws its children and, above them, the pop-ups that any of them presents: inside the app's protected window. */
export function SecureModalHost({ children }: { children: ReactNode }) {
  const [layers, setLayers] = useState<ModalLayer[]>([]);
  const [isWaiting, setWaiting] = useState(false);
  const [host] = useState<LayerHost>(() => {
    const without = (id: string) => (current: ModalLayer[]) => current.filter((layer) => layer.id !== id);
    return {
      present: (layer) =>
        setLayers((current) => {
          const all = [...without(layer.id)(current), layer];
          return [...all.filter((each) => !each.isAlert), ...all.filter((each) => each.isAlert)];
        }),
      dismiss: (id) =>
        setLayers((current) => current.map((layer) => (layer.id === id ? { ...layer, isLeaving: true } : layer))),
      remove: (id) => setLayers(without(id)),
      removeLeft: (id) => setLayers((current) => current.filter((layer) => layer.id !== id || !layer.isLeaving)),
      setWaiting,
    };
  });

  const open = layers.filter(({ isLeaving }) => !isLeaving);
  const top = open.at(-1);
  useEffect(() => {
    if (!top || isWaiting) return;
    return onTopmostBackPress(() => {
      top.onRequestClose?.();
      return true;
    });
  }, [top, isWaiting]);

  return (
    <LayerHostContext value={host}>
      <View style={styles.fill} {...followFocus} {...ignoreSecondTaps}>
        <Covered by={open.length > 0 && !isWaiting} style={styles.fill}>
          {children}
        </Covered>
        {layers.map(({ id, node, isLeaving = false }) => (
          <FadingLayer
            key={id}
            isLeaving={isLeaving}
            onGone={() => host.removeLeft(id)}
            style={[styles.layer, isLeaving && styles.leaving, isWaiting && styles.hidden]}
            {...outOfReach(isWaiting || id !== top?.id)}
          >
            <InSight value={!isWaiting && id === top?.id}>{node}</InSight>
          </FadingLayer>
        ))}
      </View>
    </LayerHostContext>
  );
}

/** Hides every layer for as long as `isWaiting`: behind the app lock none may be read or pressed. */
export function useLayersWait(isWaiting: boolean): void {
  const host = useContext(LayerHostContext);
  // Before the next drawing, so that nothing shows above the lock for a moment.
  useLayoutEffect(() => host?.setWaiting(isWaiting), [host, isWaiting]);
}

interface SecureModalProps {
  visible: boolean;
  onRequestClose?: () => void;
  isAlert?: boolean;
  children: ReactNode;
}

/** Presents its children above the whole app while `visible`; draws nothing where it stands. */
export function SecureModal({ visible, onRequestClose, isAlert = false, children }: SecureModalProps) {
  const host = useContext(LayerHostContext);
  const id = useId();

  // The phone's keyboard would stay up for the field behind, and cover the buttons.
  useEffect(() => {
    if (visible) Keyboard.dismiss();
  }, [visible]);

  useEffect(() => {
    if (visible) host?.present({ id, node: children, onRequestClose, isAlert });
    else host?.dismiss(id);
  }, [host, id, visible, children, onRequestClose, isAlert]);

  // The page is gone, perhaps behind a gate: nothing of it may show above that.
  useEffect(() => () => host?.remove(id), [host, id]);

  return null;
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  layer: { ...StyleSheet.absoluteFill, zIndex: 1000 },
  leaving: { pointerEvents: 'none' },
  hidden: { display: 'none' },
});
