import type { CreateBackEnd } from '../backEnd.ts';
import { birthDateProblem } from '../birthDate.ts';
import { choiceField, fields, flagField, optionalText, textField } from '../body.ts';
import { handleStatus } from '../handles.ts';
import { type Call, refuse } from '../http.ts';
import { userProfile } from './profile.ts';

const LANGUAGES = ['en', 'pt', 'es', 'th'];
const SHORTEST_PASSWORD = 8;

export const createAccount: CreateBackEnd = ({ clock, notices, people, tokens }) => {
  const me = (call: Call) => tokens.requireUser(call);

  return {
    prefix: '/users/me',
    reset() {},
    routes: {
      'GET ': (call) => userProfile(me(call)),

      'DELETE ': (call) => {
        const { id } = me(call);
        tokens.endAll(id);
        people.remove(id);
      },

      'PATCH /name': (call) => {
        const person = me(call);
        person.workingName = textField(call, 'workingName', 60).trim();
        return { workingName: person.workingName };
      },

      'PATCH /phone': (call) => {
        const person = me(call);
        // Stored and answered in the international form, however it was typed.
        const typed = optionalText(call, 'phone', 40)?.replace(/[\s().-]/g, '');
        const phone = typed?.replace(/^07(?=\d{9}$)/, '+447') ?? null;
        if (phone && !/^\+?\d{7,15}$/.test(phone)) refuse(400, 'PHONE_INVALID', 'That is not a phone number.');
        person.phone = phone;
        return { phone };
      },

      'PATCH /password': (call) => {
        const person = me(call);
        if (textField(call, 'currentPassword') !== person.password) {
          refuse(400, 'PASSWORD_WRONG', 'Your current password is not right.');
        }
        const password = textField(call, 'newPassword');
        if (password.length < SHORTEST_PASSWORD) refuse(400, 'PASSWORD_TOO_SHORT', 'Use at least 8 characters.');
        person.password = password;
      },

      'GET /username/check': (call) => {
        me(call);
        return { status: handleStatus(call.query.get('username') ?? '', people) };
      },

      'PATCH /username': (call) => {
        const person = me(call);
        const username = textField(call, 'username');
        const status = person.usernameChanged ? 'already_changed' : handleStatus(username, people);
        if (status !== 'available') return { status };
        person.username = username;
        person.usernameChanged = true;
        return { status: 'ok' };
      },

      'POST /date-of-birth': (call) => {
        const person = me(call);
        if (person.dateOfBirth) refuse(409, 'DOB_ALREADY_SET', 'Your date of birth is already on file.');
        const dateOfBirth = textField(call, 'dateOfBirth', 10);
        const problem = birthDateProblem(dateOfBirth, clock);
        if (problem === 'UNDER_18') {
          person.status = 'closed';
          tokens.endAll(person.id);
          refuse(403, problem, 'This account is registered to someone under 18 and has been closed.');
        }
        if (problem) refuse(400, problem, "That date of birth isn't a real date.");
        person.dateOfBirth = dateOfBirth;
      },

      'PATCH /language': (call) => {
        me(call).language = choiceField(call, 'language', LANGUAGES);
      },

      'PATCH /marketing-consent': (call) => {
        const marketingConsent = flagField(call, 'marketingConsent');
        me(call).marketingConsent = marketingConsent;
        return { marketingConsent };
      },

      'PUT /muted-threads': (call) => {
        const { threadIds } = fields(call);
        if (!Array.isArray(threadIds) || threadIds.some((id) => typeof id !== 'string')) {
          return refuse(400, 'VALIDATION_ERROR', '"threadIds" must be a list of texts.');
        }
        notices.of(me(call).id).mutedThreads = threadIds;
      },

      'GET /screenshot-access': (call) => {
        me(call);
        return { allowed: false, apps: [] };
      },
    },
  };
};
