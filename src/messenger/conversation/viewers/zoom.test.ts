import { createZoom, type Placement } from './zoom';

function setUp() {
  let time = 1000;
  let last: Placement & { isReset?: boolean } = { scale: 1, x: 0, y: 0 };
  const zoom = createZoom(
    (to, isReset) => {
      last = { ...to, isReset };
    },
    () => time,
  );
  const spread = (distance: number) => [
    { x: 0, y: 0 },
    { x: distance, y: 0 },
  ];
  const pinch = (...distances: number[]) => {
    for (const distance of distances) zoom.move(spread(distance), 0, 0);
  };
  const pass = (ms: number) => {
    time += ms;
  };
  return { zoom, pinch, pass, now: () => last };
}

test('the first move of a pinch sets the measure, and the zoom stays between 1 and 5', () => {
  const { zoom, pinch, now } = setUp();
  zoom.down();
  pinch(100);
  expect(now().scale).toBe(1);
  pinch(200);
  expect(now().scale).toBe(2);
  pinch(9000);
  expect(now().scale).toBe(5);
  pinch(1);
  expect(now().scale).toBe(1);
});

test('one finger moves only a photo that is larger than its place', () => {
  const { zoom, pinch, pass, now } = setUp();
  zoom.down();
  zoom.move([{ x: 5, y: 5 }], 50, 50);
  expect(now().x).toBe(0);
  pinch(100, 200);
  zoom.up();
  pass(1000);
  zoom.down();
  zoom.move([{ x: 5, y: 5 }], 10, 0);
  zoom.move([{ x: 5, y: 5 }], 40, -20);
  expect(now()).toMatchObject({ x: 30, y: -20 });
});

test('a quick second touch, or a release near the first size, springs back', () => {
  const { zoom, pinch, pass, now } = setUp();
  zoom.down();
  pinch(100, 300);
  zoom.up();
  pass(1000);
  zoom.down();
  zoom.down();
  expect(now().scale).toBe(3);
  zoom.up();
  pass(200);
  zoom.down();
  expect(now()).toMatchObject({ scale: 1, isReset: true });
  pinch(100, 101);
  zoom.up();
  expect(now()).toMatchObject({ scale: 1, isReset: true });
});
