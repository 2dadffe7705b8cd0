import { createContext, type ReactNode, useContext, useEffect, useId, useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { onTopmostBackPress } from '#/platform/backButton';

interface ModalLayer {
  id: string;
  node: ReactNode;
  onRequestClose?: () => void;
  /** Alerts stand above every other layer, whenever either was presented. */
  isAlert: boolean;
}

interface LayerHost {
  present(layer: ModalLayer): void;
  dismiss(id: string): void;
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
      dismiss: (id) => setLayers(without(id)),
      setWaiting,
    };
  });

  useEffect(() => {
    const top = layers.at(-1);
    if (!top || isWaiting) return;
    return onTopmostBackPress(() => {
      top.onRequestClose?.();
      return true;
    });
  }, [layers, isWaiting]);

  return (
    <LayerHostContext value={host}>
      <View style={styles.fill}>
        <View style={styles.fill} aria-hidden={layers.length > 0 && !isWaiting}>
          {children}
        </View>
        {layers.map(({ id, node }, index) => (
          <View
            key={id}
            style={[styles.layer, isWaiting && styles.hidden]}
            aria-hidden={isWaiting || index < layers.length - 1}
          >
            {node}
          </View>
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

  useEffect(() => {
    if (visible) host?.present({ id, node: children, onRequestClose, isAlert });
    else host?.dismiss(id);
  }, [host, id, visible, children, onRequestClose, isAlert]);

  useEffect(() => () => host?.dismiss(id), [host, id]);

  return null;
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  layer: { ...StyleSheet.absoluteFill, zIndex: 1000 },
  hidden: { display: 'none' },
});
