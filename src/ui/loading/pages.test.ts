import { createPages, type Page } from './pages';

type Item = { id: string };
const items = (...ids: string[]): Item[] => ids.map((id) => ({ id }));

/** A list whose answers arrive when the test says so. */
function setUp() {
  const pages = createPages<Item, number>();
  const asked: { next: number | null; answer(page: Page<Item, number>): void; fail(): void }[] = [];
  const load = (next: number | null) =>
    new Promise<Page<Item, number>>((answer, reject) =>
      asked.push({ next, answer, fail: () => reject(new Error('offline')) }),
    );
  const ids = () => pages.get().items?.map(({ id }) => id);
  const settle = () => new Promise((resolve) => setTimeout(resolve, 0));
  return { pages, asked, load, ids, settle };
}

test('pages follow one another, and an item that moved to the next one is listed once', async () => {
  const { pages, asked, load, ids, settle } = setUp();
  void pages.reload(load);
  asked[0]?.answer({ items: items('a', 'b'), next: 2 });
  await settle();
  void pages.loadMore(load);
  void pages.loadMore(load);
  expect(asked).toHaveLength(2);
  expect(asked[1]?.next).toBe(2);
  asked[1]?.answer({ items: items('b', 'c'), next: null });
  await settle();
  expect(ids()).toEqual(['a', 'b', 'c']);
  expect(pages.get()).toMatchObject({ hasMore: false, isLoadingMore: false });
});

test('a further page never joins a list that was loaded anew', async () => {
  const { pages, asked, load, ids, settle } = setUp();
  void pages.reload(load);
  asked[0]?.answer({ items: items('a'), next: 1 });
  await settle();
  void pages.loadMore(load);
  void pages.reload(load);
  asked[2]?.answer({ items: items('new', 'a'), next: 2 });
  await settle();
  asked[1]?.answer({ items: items('old'), next: null });
  await settle();
  expect(ids()).toEqual(['new', 'a']);
  expect(pages.get().hasMore).toBe(true);
});

test('a failure keeps what is there, and trying again asks for the same page', async () => {
  const { pages, asked, load, ids, settle } = setUp();
  void pages.reload(load);
  asked[0]?.answer({ items: items('a'), next: 1 });
  await settle();
  void pages.loadMore(load);
  asked[1]?.fail();
  await settle();
  expect(ids()).toEqual(['a']);
  expect(pages.get().error?.message).toBe('offline');
  void pages.tryAgain(load);
  expect(asked[2]?.next).toBe(1);
});

test('a change made while the first page loads is not undone by its older answer', async () => {
  const { pages, asked, load, ids, settle } = setUp();
  void pages.reload(load);
  asked[0]?.answer({ items: items('a', 'b'), next: null });
  await settle();
  void pages.reload(load);
  pages.change((all) => all.filter(({ id }) => id !== 'a'), load);
  asked[1]?.answer({ items: items('a', 'b'), next: null });
  await settle();
  expect(ids()).toEqual(['b']);
  asked[2]?.answer({ items: items('b'), next: null });
  await settle();
  expect(ids()).toEqual(['b']);
});
