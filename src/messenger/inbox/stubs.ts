import type { ConversationSummary, GroupSummary, PersonView } from '../chat/records';
import type { ConversationStub } from '../navigation/routes';
import { colorFor, initialOf } from '../ui/people';

/** What opens the conversation with a person of whom the handle is known. */
export const stubFor = (userId: string, handle: string, known: Partial<ConversationStub> = {}): ConversationStub => ({
  id: userId,
  userId,
  handle,
  initial: initialOf(handle),
  colorIndex: colorFor(userId),
  preview: '',
  time: '',
  thread: [],
  ...known,
});

export const stubOf = ({ userId, handle, initial, colorIndex, preview, time }: ConversationSummary): ConversationStub =>
  stubFor(userId, handle, { initial, colorIndex, preview, time });

export const stubOfPerson = ({ userId, handle, initial, colorIndex }: PersonView): ConversationStub =>
  stubFor(userId, handle, { initial, colorIndex });

/** The second line of a group: how many people are in it. */
export const groupSize = ({ memberCount }: Pick<GroupSummary, 'memberCount'>): string =>
  `Group · ${memberCount} ${memberCount === 1 ? 'person' : 'people'}`;

/** The thread whose actions a long press has opened. */
export interface ActionSheetThread {
  id: string;
  name: string;
  isGroup: boolean;
  sub?: string;
  colorIndex?: number;
  photo?: string;
}

export const groupActions = (group: GroupSummary): ActionSheetThread => ({
  id: group.id,
  name: group.name,
  isGroup: true,
  sub: groupSize(group),
  colorIndex: colorFor(group.id),
});

export const personActions = (
  { userId, handle, colorIndex }: ConversationSummary,
  name: string | undefined,
  photo: string | undefined,
): ActionSheetThread => ({
  id: userId,
  name: name ?? handle,
  isGroup: false,
  ...(name && { sub: handle }),
  colorIndex,
  photo,
});
