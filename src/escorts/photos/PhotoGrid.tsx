import { type ReactNode, useEffect, useState, useSyncExternalStore } from 'react';
import { Animated, Pressable, StyleSheet, View } from 'react-native';
import { useT } from '#/i18n';
import { nativeDriver } from '#/platform/animation';
import { useReducedMotion } from '#/ui/reducedMotion';
import { themedStyles } from '#/ui/theme';
import type { ListingMedia } from '../client';
import { move } from '../listing/order';
import { createDrag } from './drag';
import { type Grid, gridHeight, gridOf, spotOf } from './grid';
import { DeleteButton, MediaPicture } from './MediaTile';

const PHOTO_HOLD_MS = 250;
const SLIDE_MS = 160;
/** A held photo is drawn a little larger than the others. */
const HELD_SCALE = 1.06;

interface Props {
  photos: readonly ListingMedia[];
  /** The photo that is being deleted. */
  deleting: string | null;
  onDelete: (photo: ListingMedia) => void;
  onHold: (isHeld: boolean) => void;
  onOrder: (ids: readonly string[] | null) => void;
  onDrop: (ids: readonly string[]) => void;
  /** Stands behind the last photo. */
  children?: ReactNode;
}

/** The photos in their order, to be moved by the finger, by the arrow keys or by a screen reader. */
export function PhotoGrid(props: Props) {
  const [width, setWidth] = useState(0);
  return (
    <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      {width > 0 && <Tiles {...props} grid={gridOf(width)} />}
    </View>
  );
}

function Tiles({ grid, photos, deleting, onDelete, onHold, onOrder, onDrop, children }: Props & { grid: Grid }) {
  const ids = photos.map(({ id }) => id);
  const [drag] = useState(createDrag);
  const held = useSyncExternalStore(drag.held.subscribe, drag.held.get);
  useEffect(() => drag.place({ grid, ids, onOrder, onDrop }));
  useEffect(() => onHold(held !== null), [held, onHold]);
  useEffect(() => drag.stop, [drag]);
  const tiles = photos.length + (children ? 1 : 0);
  const end = spotOf(photos.length, grid);
  return (
    <View {...drag.handlers} style={{ height: gridHeight(tiles, grid) }}>
      {photos.map((photo, index) => (
        <Tile
          key={photo.id}
          photo={photo}
          index={index}
          count={photos.length}
          grid={grid}
          drag={held === photo.id ? drag.spot : null}
          isDeleting={deleting === photo.id}
          onTake={() => drag.take(photo.id)}
          onRelease={drag.release}
          onMove={(by) => {
            const moved = move(ids, index, index + by);
            if (moved[index] !== photo.id) onDrop(moved);
          }}
          onDelete={() => onDelete(photo)}
        />
      ))}
      {children && (
        <View style={{ position: 'absolute', left: end.x, top: end.y, width: grid.width, height: grid.height }}>
          {children}
        </View>
      )}
    </View>
  );
}

interface TileProps {
  photo: ListingMedia;
  index: number;
  count: number;
  grid: Grid;
  /** The position under the finger during a drag. */
  drag: Animated.ValueXY | null;
  isDeleting: boolean;
  onTake: () => void;
  onRelease: () => void;
  onMove: (by: -1 | 1) => void;
  onDelete: () => void;
}

const KEYS: Readonly<Record<string, -1 | 1>> = { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 };

function Tile({ photo, index, count, grid, drag, isDeleting, onTake, onRelease, onMove, onDelete }: TileProps) {
  const styles = useStyles();
  const t = useT();
  const spot = useSlidingSpot(index, grid);
  const place = String(index + 1);
  return (
    <Animated.View
      style={[
        styles.tile,
        {
          width: grid.width,
          height: grid.height,
          transform: [...(drag ?? spot).getTranslateTransform(), { scale: drag ? HELD_SCALE : 1 }],
        },
        drag && styles.held,
      ]}
    >
      <Pressable
        accessibilityRole="adjustable"
        aria-label={place}
        accessibilityHint={t('escortsListing.drag_note')}
        aria-valuemin={1}
        aria-valuemax={count}
        aria-valuenow={index + 1}
        accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
        onAccessibilityAction={({ nativeEvent }) => onMove(nativeEvent.actionName === 'increment' ? 1 : -1)}
        // Keys reach the browser's form only; React Native's types lack them.
        {...{
          onKeyDown: (event: { key: string; preventDefault(): void }) => {
            const by = KEYS[event.key];
            if (!by) return;
            event.preventDefault();
            onMove(by);
          },
        }}
        delayLongPress={PHOTO_HOLD_MS}
        onLongPress={onTake}
        onPressOut={onRelease}
        style={styles.fill}
      >
        <MediaPicture item={photo} />
      </Pressable>
      {!drag && <DeleteButton of={place} busy={isDeleting} onPress={onDelete} />}
    </Animated.View>
  );
}

/** A tile slides to its new place when the order changes. */
function useSlidingSpot(index: number, grid: Grid): Animated.ValueXY {
  const isStill = useReducedMotion();
  const { x, y } = spotOf(index, grid);
  const [spot] = useState(() => new Animated.ValueXY({ x, y }));
  useEffect(() => {
    const slide = Animated.timing(spot, {
      toValue: { x, y },
      duration: isStill ? 0 : SLIDE_MS,
      useNativeDriver: nativeDriver,
    });
    slide.start();
    return () => slide.stop();
  }, [spot, x, y, isStill]);
  return spot;
}

const useStyles = themedStyles(() => ({
  tile: { position: 'absolute', left: 0, top: 0 },
  held: { zIndex: 2, opacity: 0.9, boxShadow: '0 8px 22px rgba(0,0,0,0.45)' },
  fill: { ...StyleSheet.absoluteFill },
}));
