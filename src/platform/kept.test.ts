import { credentials } from './credentials';
import { storage } from './storage';

test('what is not on the list cannot be stored', () => {
  () => {
    // @ts-expect-error: the list has no such value.
    storage.set('caveo_search_histories', '');
    // @ts-expect-error: the PIN belongs to a user, whose id ends the name.
    credentials.set('caveo_pin', { username: 'pin', password: '' });
    const name: string = 'theme';
    // @ts-expect-error: a name that is worked out has to show its row, too.
    storage.get(name);
  };
});
