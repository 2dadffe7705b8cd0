import { fields, flagField, numberField, textField } from './body.ts';
import { type Call, type Routes, refuse } from './http.ts';
import type { LooseAnswers } from './looseAnswers.ts';
import type { PushData } from './push.ts';
import type { Rule, Traffic } from './traffic.ts';
import type { World } from './world.ts';

/** The calls with which tests steer the server; back ends add their own. */
export function controlRoutes(
  world: World,
  traffic: Traffic,
  looseAnswers: LooseAnswers,
  actions: { reset(): void; tick(): void },
): Routes {
  const person = (call: Call) =>
    world.people.byUsername(textField(call, 'username')) ?? refuse(404, 'NOT_FOUND', 'There is no such person.');

  return {
    'POST /reset': () => actions.reset(),

    'GET /requests': () => traffic.requests,
    'DELETE /requests': () => {
      traffic.requests = [];
    },

    'POST /rules': (call) => {
      textField(call, 'path');
      traffic.addRule(call.body as Rule);
    },
    'DELETE /rules': () => traffic.clearRules(),

    'POST /loose-answers': (call) => {
      looseAnswers.isOn = flagField(call, 'on');
    },

    'POST /clock': (call) => {
      world.clock.offsetMs = numberField(call, 'offsetMs', -Number.MAX_SAFE_INTEGER, Number.MAX_SAFE_INTEGER);
      actions.tick();
      return { now: world.clock.now() };
    },

    // Straight to the phones, whatever the person's preferences.
    'POST /push': (call) => {
      const data = fields(call).data ?? {};
      const texts = Object.entries(data).map(([name, value]) => [name, String(value)]);
      world.phones.send(person(call).id, Object.fromEntries(texts) as PushData);
    },

    'POST /expire-tokens': (call) => world.tokens.expireAccess(person(call).id),
  };
}
