import { type EscortsListing, listingFromProfile, saveBody, setupDone, withKind } from './listing';
import { move, reorderCalls } from './order';

const profile = (fields: object, more: object = {}) => listingFromProfile({ profile: fields, ...more });

test('what the back end leaves out or garbles reads as not given', () => {
  const listing = profile(
    { category: 'Women', messaging_enabled: false },
    {
      attributes: [
        { kind: 'sees', value: '' },
        { kind: 'shoe', value: 'red' },
        { kind: 'do', value: 'dinner' },
      ],
      rates: [
        { label: 'a', incall_amount: '120.5', outcall_amount: '', position: 2 },
        { label: 'b', incall_amount: 'much', position: 0 },
        { label: 'c' },
      ],
    },
  );
  expect(listing).toMatchObject({
    id: '',
    status: 'building',
    category: null,
    messagingEnabled: false,
    videoEnabled: true,
  });
  expect(listing.attributes).toEqual([{ kind: 'do', value: 'dinner' }]);
  expect(listing.rates.map(({ label, incallAmount }) => [label, incallAmount])).toEqual([
    ['b', null],
    ['a', 120.5],
    ['c', null],
  ]);
});

test('a save sends whole kinds, usable rates in order, and no blank number', () => {
  const rate = { incallAmount: 100, outcallAmount: null, currency: 'GBP', position: 7 };
  const listing: EscortsListing = {
    ...profile({ working_name: ' Mia ' }),
    revealedContact: '  ',
    rates: [
      { ...rate, label: ' ' },
      { ...rate, label: '1 hour ' },
      { ...rate, label: 'free', incallAmount: null },
      { ...rate, label: 'night' },
    ],
  };
  const body = saveBody(withKind(listing, 'do', ['tea', ' tea ', '']));
  expect(body).toMatchObject({ workingName: 'Mia', revealedContact: null, attributes: [{ kind: 'do', value: 'tea' }] });
  expect(body.attributeKinds).toHaveLength(5);
  expect(body.rates.map(({ label, position }) => [label, position])).toEqual([
    ['1 hour', 0],
    ['night', 1],
  ]);
  expect(body).not.toHaveProperty('category');
  expect(setupDone(listing, 0)).toEqual({
    name: false,
    district: false,
    offer: false,
    photos: false,
    rates: true,
    contact: false,
  });
});

test('photos keep their order but for the one that moved', () => {
  expect(move(['a', 'b', 'c'], 0, 2)).toEqual(['b', 'c', 'a']);
  expect(move(['a', 'b', 'c'], 0, 3)).toEqual(['a', 'b', 'c']);
  const photos = [
    { id: 'b', position: 1 },
    { id: 'a', position: 0 },
    { id: 'c', position: 2 },
  ];
  expect(reorderCalls(photos)).toEqual([
    { id: 'b', position: 0 },
    { id: 'a', position: 1 },
  ]);
});
