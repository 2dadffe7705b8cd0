import { begun, type DeliveryEvent, isToRepeat, reduceDelivery } from './deliveryState';

const begin: DeliveryEvent = { t: 'begin' };
const reconnected: DeliveryEvent = { t: 'reconnected' };
const failed: DeliveryEvent = { t: 'failed' };
const left = (at: number): DeliveryEvent => ({ t: 'left', at });
const taken = (from: number, until: number): DeliveryEvent => ({ t: 'taken', from, until });

test.each<[string, string, DeliveryEvent[]]>([
  ['leaves', 'underWay', [left(5)]],
  ['arrives', 'arrived', [left(5), taken(0, 9)]],
  ['left after what the relay has', 'underWay', [left(5), taken(0, 4)]],
  ['left through an earlier connection', 'underWay', [left(5), taken(6, 9)]],
  ['arrives in two steps', 'arrived', [left(3), left(7), taken(0, 5), taken(0, 9)]],
  ['has one part on a dead connection, and one on the next', 'underWay', [left(3), left(7), taken(6, 9)]],
  ['found no connection', 'lost', [failed, reconnected]],
  ['leaves with the next connection', 'underWay', [failed, reconnected, begin, left(5)]],
  ['has left for one device and not for another', 'lost', [left(5), failed, taken(0, 9)]],
  ['was on a connection that is gone', 'doubtful', [left(5), reconnected]],
  ['is confirmed by the end of that connection', 'arrived', [left(5), reconnected, taken(0, 9)]],
  [
    'goes on with the next connection, without its beginning',
    'doubtful',
    [left(5), reconnected, left(12), taken(10, 15)],
  ],
  ['goes again', 'underWay', [left(5), reconnected, begin, left(12)]],
  ['could not go again', 'lost', [left(5), reconnected, begin, failed]],
  ['may have arrived although it could not go again', 'arrived', [left(5), reconnected, failed, taken(0, 9)]],
  ['reached nobody', 'lost', [failed]],
])('a message that %s: %s', (_, phase, events) => {
  const state = events.reduce(reduceDelivery, begun);
  expect(state.phase).toBe(phase);
  expect(isToRepeat(state)).toBe(phase === 'doubtful' || phase === 'lost');
});
