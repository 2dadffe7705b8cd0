import { randomUUID } from 'node:crypto';
import type { CreateBackEnd } from '../backEnd.ts';
import { choiceField, textField } from '../body.ts';
import { Answer, refuse } from '../http.ts';

const IMAGE_TYPES = ['image/jpeg', 'image/png', 'image/webp'];

/** How people look to others: one of the drawn faces, or a photo of their own. */
export const createAvatar: CreateBackEnd = ({ tokens }) => {
  const photos = new Map<string, { type: string; data: Buffer }>();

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
        photos.set(id, { type, data });
        person.avatarUrl = `http://${call.headers.host}/users/photos/${id}`;
        person.avatarPhotoStatus = 'pending';
        return { avatarUrl: person.avatarUrl, avatarPhotoStatus: person.avatarPhotoStatus };
      },

      'DELETE /me/avatar/photo': (call) => {
        const person = tokens.requireUser(call);
        person.avatarUrl = null;
        person.avatarPhotoStatus = 'none';
        return { avatarUrl: null, avatarPhotoStatus: 'none' };
      },

      'GET /photos/:id': ({ params }) => {
        const photo = photos.get(params.id ?? '') ?? refuse(404, 'NOT_FOUND', 'There is no such photo.');
        return new Answer(200, photo.data, { 'content-type': photo.type });
      },
    },
  };
};
