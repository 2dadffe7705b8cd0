import { randomUUID } from 'node:crypto';
import type { CreateBackEnd } from '../backEnd.ts';
import { choiceField, textField } from '../body.ts';
import { Answer, refuse } from '../http.ts';

const IMAGE_TYPES = ['image/jpeg', 'image/png', 'image/webp'];

/**
 * People's pictures: a built-in avatar, or a photo of their own. A photo's address cannot be guessed, and
 * until a reviewer approves the photo only its owner is told it.
 */
export const createAvatar: CreateBackEnd = ({ log, people, push, tokens }) => {
  /** By user id. */
  const photos = new Map<string, { id: string; type: string; data: Buffer }>();

  return {
    prefix: '/users',
    reset: () => photos.clear(),
    routes: {
      'PATCH /me/avatar': (call) => {
        tokens.requireUser(call).avatarKey = choiceField(call, 'avatarKey', ['king', 'queen']);
      },

      'POST /me/avatar/photo': (call) => {
        const person = tokens.requireUser(call);
        if (!person.professional)
          refuse(403, 'AVATAR_NOT_PROFESSIONAL', 'Only verified professionals can add a photo.');
        const type = choiceField(call, 'mime', IMAGE_TYPES);
        const data = Buffer.from(textField(call, 'imageBase64', 15_000_000), 'base64');
        const id = randomUUID();
        photos.set(person.id, { id, type, data });
        person.avatarUrl = `http://${call.headers.host}/users/photos/${id}`;
        person.avatarPhotoStatus = 'pending';

        const approval = JSON.stringify({ username: person.username, status: 'approved' });
        log(`The new photo of @${person.username} waits for review. To approve:`);
        log(`  curl -H 'content-type: application/json' -d '${approval}' http://${call.headers.host}/control/photo`);
        return { avatarUrl: person.avatarUrl, avatarPhotoStatus: person.avatarPhotoStatus };
      },

      'DELETE /me/avatar/photo': (call) => {
        const person = tokens.requireUser(call);
        photos.delete(person.id);
        person.avatarUrl = null;
        person.avatarPhotoStatus = 'none';
        return { avatarUrl: null, avatarPhotoStatus: 'none' };
      },

      'GET /photos/:id': ({ params }) => {
        const [, photo] = [...photos].find(([userId, { id }]) => id === params.id && people.byId(userId)) ?? [];
        if (!photo) return refuse(404, 'NOT_FOUND', 'There is no such photo.');
        return new Answer(200, photo.data, { 'content-type': photo.type });
      },
    },
    control: {
      /** A reviewer's decision on the photo that waits. */
      'POST /photo': (call) => {
        const person = people.byUsername(textField(call, 'username'));
        if (person?.avatarPhotoStatus !== 'pending') return refuse(404, 'NOT_FOUND', 'No photo waits for review.');
        const status = choiceField(call, 'status', ['approved', 'rejected']);
        person.avatarPhotoStatus = status;
        if (status === 'rejected') {
          photos.delete(person.id);
          person.avatarUrl = null;
        }
        push(person.id, { event_type: `account.photo_${status}` });
      },
    },
  };
};
