import { shopAddress } from './address';

test.each([
  ['a+b/c=', 47.6, 'https://shop.example/handoff?t=a%2Bb%2Fc%3D&binset=48&inapp=1'],
  [undefined, 0, 'https://shop.example?binset=0&inapp=1'],
  ['', 12, 'https://shop.example?binset=12&inapp=1'],
])('with the token %p and an inset of %p the shop opens at %s', (token, inset, address) => {
  expect(shopAddress('https://shop.example', token, inset)).toBe(address);
});
