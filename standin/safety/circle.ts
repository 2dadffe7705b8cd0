/*
 * Keeps the people whom each owner's alarms reach, and serves the /circle routes for owners and
 * members alike. An invitation adds a place in the state `invited`; the member's answer moves it
 * to `accepted` or `gone`, and the owner can delete it. The lists are built by `of` for the owner
 * and `askersOf` for the member, which both leave out places that are gone, whereas an answer by
 * id goes through `asked`, which still finds them. The state lives in memory and is empty until
 * `reset` fills it with the demo circles.
 */
import { randomUUID } from 'node:crypto';
import { fields, optionalText, textField } from '../body.ts';
import { type Call, type Routes, refuse } from '../http.ts';
import { type Person, shownPhoto } from '../people.ts';
import { DEMO_CIRCLES } from '../seed.ts';
import type { World } from '../world.ts';

/**
 * Open invitations use up a slot just as accepted places do; gone ones do not, so a decline makes
 * room again.
 */
const LARGEST = 3;

/** One person's place in another one's three. */
interface Place {
  id: string;
  ownerId: string;
  memberId: string;
  /** "gone": declined, or left later on. Kept, so that a repeated answer finds it. */
  state: 'invited' | 'accepted' | 'gone';
  /** The member has put the question off; the invitation itself stays open. */
  putOff: boolean;
}

export class Circle {
  private places: Place[] = [];
  private callNumbers = new Map<string, string>();
  /**
   * Ids of the people who have completed the drill; being a set, it takes a repeated completion
   * without effect.
   */
  private rehearsed = new Set<string>();

  constructor(private readonly world: World) {}

  reset() {
    this.places = DEMO_CIRCLES.map(([ownerId, memberId, state]) => newPlace(ownerId, memberId, state));
    this.callNumbers.clear();
    // Whoever owns a demo place counts as rehearsed: u-marisol, u-noor and u-theo, but not
    // u-imani, who is only a member. Owners with several places collapse to one entry.
    this.rehearsed = new Set(DEMO_CIRCLES.flatMap(([ownerId]) => ownerId));
  }

  /** Those who have said yes: the people an alarm goes to. */
  trustedBy(ownerId: string): Person[] {
    return this.of(ownerId).flatMap(({ place, member }) => (place.state === 'accepted' ? [member] : []));
  }

  callNumber(ownerId: string) {
    return this.callNumbers.get(ownerId) ?? null;
  }

  routes(): Routes {
    const { tokens } = this.world;
    return {
      'GET /circle': (call) => {
        const me = tokens.requireUser(call);
        // `reciprocal_state` looks up the same pair the other way round. In the demo data Marisol
        // gets `accepted` for Noor, who has her too, and null for Theo, whose only place is for
        // Noor.
        const members = this.of(me.id).map(({ place, member }) => ({
          id: place.id,
          member_name: member.workingName,
          avatar_url: shownPhoto(member),
          state: place.state,
          reciprocal_state: this.find(member.id, me.id)?.state ?? null,
          reachable: place.state === 'accepted' && this.world.phones.reaches(member.id),
        }));
        return { members };
      },

      'GET /circle/status': (call) => ({ drill_done: this.rehearsed.has(tokens.requireUser(call).id) }),
      'POST /circle/drill-complete': (call) => {
        this.rehearsed.add(tokens.requireUser(call).id);
      },

      'GET /circle/invitations': (call) => ({
        invitations: this.askersOf(tokens.requireUser(call))
          .filter(({ place }) => place.state === 'invited')
          .map(({ place, owner }) => ({ id: place.id, member_name: owner.workingName })),
      }),
      'GET /circle/asked-you': (call) => ({
        asked: this.askersOf(tokens.requireUser(call))
          .filter(({ place }) => !place.putOff)
          .map(({ place, owner }) => ({
            id: place.id,
            owner_id: owner.id,
            name: owner.workingName,
            username: owner.username,
            avatar_url: shownPhoto(owner),
            state: place.state,
          })),
      }),

      'POST /circle/invite': (call) =>
        this.invite(tokens.requireUser(call), this.world.people.byUsername(textField(call, 'username', 64))),
      'POST /circle/invite-by-id': (call) =>
        this.invite(tokens.requireUser(call), this.world.people.byId(textField(call, 'memberId', 64))),

      'POST /circle/:id/accept': (call) => {
        const { place, me } = this.asked(call);
        if (place.state === 'gone') refuse(410, 'gone', 'This invitation is no longer open.');
        // This has to look at the old state, before it is overwritten below. A repeated accept
        // then finds `accepted` and succeeds without a second notice to the owner.
        if (place.state === 'invited')
          this.tell(place.ownerId, `${me.workingName} said yes`, 'An alarm reaches them now.');
        place.state = 'accepted';
        place.putOff = false;
      },
      'POST /circle/:id/decline': (call) => this.leave(call),
      'POST /circle/:id/dismiss': (call) => {
        const { place } = this.asked(call);
        // Putting off only hides the question from asked-you; the place stays `invited` and can
        // still be accepted. Once it is accepted, the same call means leaving.
        if (place.state === 'invited') place.putOff = true;
        else this.leave(call);
      },

      'DELETE /circle/:id': (call) => {
        const { id: ownerId } = tokens.requireUser(call);
        const place = this.places.find(({ id }) => id === call.params.id);
        if (place?.ownerId !== ownerId || place.state === 'gone') return notFound();
        // Unlike a member's decline, this drops the place altogether, so a later answer by the
        // member gets 404 and not 410.
        this.places = this.places.filter((other) => other !== place);
      },

      'GET /circle/call-number': (call) => ({ call_number: this.callNumber(tokens.requireUser(call).id) }),
      'PUT /circle/call-number': (call) => {
        const { id } = tokens.requireUser(call);
        // A missing field is refused, so that a client that forgets it does not erase the stored
        // number. A field that is present but yields no text does erase it.
        if (fields(call).number === undefined) refuse(400, 'VALIDATION_ERROR', '"number" is missing.');
        const number = optionalText(call, 'number', 32);
        if (number) this.callNumbers.set(id, number);
        else this.callNumbers.delete(id);
      },
    };
  }

  /**
   * Somebody who is not approved gets the same answer as somebody who does not exist. The limit
   * comes last, so with a full circle a person already in it still gives `exists`. Since `of`
   * skips gone places, a member who declined can be asked again, under a new id.
   */
  private invite(me: Person, member: Person | undefined) {
    if (member?.status !== 'approved') return refuse(404, 'not_found', 'There is nobody with that username.');
    if (member === me) return refuse(400, 'self', 'You cannot add yourself.');
    const circle = this.of(me.id);
    if (circle.some((entry) => entry.member === member)) refuse(409, 'exists', 'That person is already in your three.');
    if (circle.length >= LARGEST) refuse(409, 'full', 'You already have three.');
    this.places.push(newPlace(me.id, member.id, 'invited'));
    this.world.push(member.id, { type: 'circle_invite' });
  }

  /**
   * Serves both declining and leaving. The owner is told only when an accepted member goes;
   * declining an open invitation is silent, and doing either twice changes nothing more.
   */
  private leave(call: Call) {
    const { place, me } = this.asked(call);
    if (place.state === 'accepted') {
      this.tell(place.ownerId, `${me.workingName} has left your three`, 'An alarm does not reach them any more.');
    }
    place.state = 'gone';
  }

  /** The place that a call is about, which only the person asked may answer for. */
  private asked(call: Call) {
    const me = this.world.tokens.requireUser(call);
    const place = this.places.find(({ id }) => id === call.params.id);
    // A place of somebody else gives the same 404 as an unknown id. Gone places are returned too,
    // so each caller has to deal with that state.
    return place?.memberId === me.id ? { place, me } : notFound();
  }

  private of(ownerId: string) {
    return this.places.flatMap((place) => {
      // The chain gives false or undefined when the place does not match or its person is not
      // found, and such a place is then left out.
      const member = place.ownerId === ownerId && place.state !== 'gone' && this.world.people.byId(place.memberId);
      return member ? [{ place, member }] : [];
    });
  }

  private askersOf({ id }: Person) {
    return this.places.flatMap((place) => {
      const owner = place.memberId === id && place.state !== 'gone' && this.world.people.byId(place.ownerId);
      return owner ? [{ place, owner }] : [];
    });
  }

  private find(ownerId: string, memberId: string) {
    return this.of(ownerId).find(({ member }) => member.id === memberId)?.place;
  }

  private tell(ownerId: string, title: string, body: string) {
    const item = { channel: 'safety', eventType: 'circle_change', filteredReason: 'feed_only' } as const;
    this.world.notices.add(ownerId, { ...item, title, body });
  }
}

const newPlace = (ownerId: string, memberId: string, state: Place['state']): Place => ({
  id: randomUUID(),
  ownerId,
  memberId,
  state,
  putOff: false,
});

const notFound = (): never => refuse(404, 'not_found', 'There is no such invitation.');
