import { CrisisContent } from './crisisContent';

test('a crisis step names no telephone number but 999 and 55, and the first one is read at a glance', () => {
  for (const { steps } of CrisisContent.cards) {
    const numbers = steps.join(' ').match(/\d+/g) ?? [];
    expect(['999', '55']).toEqual(expect.arrayContaining(numbers));
    expect(steps[0]?.length).toBeLessThanOrEqual(50);
  }
});
