/*
 * Joins circle, alarms and check-ins into one back end with a common set of routes, reset and
 * tick.
 */
import type { CreateBackEnd } from '../backEnd.ts';
import { Alarms } from './alarms.ts';
import { Checkins } from './checkins.ts';
import { Circle } from './circle.ts';

/** Alarms, check-ins and the three people whom they reach. */
export const createSafety: CreateBackEnd = (world) => {
  const circle = new Circle(world);
  // Alarms and check-ins need each other. The callback reads `checkins` only when called, which
  // must not happen before the next line has run.
  const alarms: Alarms = new Alarms(world, circle, (ownerId) => checkins.current(ownerId));
  const checkins = new Checkins(world, alarms);

  return {
    prefix: '',
    routes: { ...circle.routes(), ...alarms.routes(), ...checkins.routes() },
    reset() {
      circle.reset();
      alarms.reset();
      checkins.reset();
    },
    tick() {
      checkins.tick();
      alarms.tick();
    },
  };
};
