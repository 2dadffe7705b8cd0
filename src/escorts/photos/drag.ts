import { Animated, PanResponder } from 'react-native';
import { createStore } from '#/base/store';
import { holdPageStill } from '#/platform/holdPageStill';
import { move } from '../listing/order';
import { type Grid, placeAt, type Spot, spotOf } from './grid';

interface Surroundings {
  grid: Grid;
  ids: readonly string[];
  /** The order while the photo is held; null puts it back as it was. */
  onOrder: (ids: readonly string[] | null) => void;
  onDrop: (ids: readonly string[]) => void;
}

interface Drag {
  id: string;
  from: Spot;
  /** The order when the photo was taken up, and now. */
  before: readonly string[];
  ids: readonly string[];
  /** The grid handles the touch; before the first move the photo's `Pressable` does. */
  isMoving: boolean;
  letPageGo(): void;
}

/** A photo follows the finger after a long press, and the others make room for it. */
export function createDrag() {
  const held = createStore<string | null>(null);
  const spot = new Animated.ValueXY();
  let around: Surroundings | null = null;
  let drag: Drag | null = null;

  function end() {
    drag?.letPageGo();
    drag = null;
    held.set(null);
  }

  const isHeld = () => drag !== null;
  const responder = PanResponder.create({
    onMoveShouldSetPanResponder: isHeld,
    onMoveShouldSetPanResponderCapture: isHeld,
    onPanResponderTerminationRequest: () => false,
    onPanResponderGrant() {
      if (drag) drag.isMoving = true;
    },
    onPanResponderMove(_, { dx, dy }) {
      if (!drag || !around) return;
      const at = { x: drag.from.x + dx, y: drag.from.y + dy };
      spot.setValue(at);
      const [from, to] = [drag.ids.indexOf(drag.id), placeAt(at, around.grid, drag.ids.length)];
      if (from === to) return;
      drag.ids = move(drag.ids, from, to);
      around.onOrder(drag.ids);
    },
    onPanResponderRelease() {
      const dropped = drag;
      end();
      if (!dropped) return;
      if (dropped.ids.every((id, index) => id === dropped.before[index])) around?.onOrder(null);
      else around?.onDrop(dropped.ids);
    },
    onPanResponderTerminate() {
      end();
      around?.onOrder(null);
    },
  });

  return {
    held,
    spot,
    handlers: responder.panHandlers,
    /** Called when the grid is unmounted. */
    stop: end,

    /** Called after each render. */
    place(next: Surroundings) {
      around = next;
    },

    take(id: string) {
      if (!around || around.ids.length < 2 || !around.ids.includes(id)) return;
      const from = spotOf(around.ids.indexOf(id), around.grid);
      spot.setValue(from);
      drag = { id, from, before: around.ids, ids: around.ids, isMoving: false, letPageGo: holdPageStill() };
      held.set(id);
      around.onOrder(drag.ids);
    },

    /** The press on the photo has ended: the finger was lifted, or the grid handles the touch from now on. */
    release() {
      setTimeout(() => {
        if (!drag || drag.isMoving) return;
        end();
        around?.onOrder(null);
      });
    },
  };
}
