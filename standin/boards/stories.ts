export interface Story {
  id: string;
  writerId: string;
  /** What readers see in place of a name: another one for each story, so that two by one writer are not linked. */
  penName: string;
  body: string;
  state: 'pending' | 'auto_held' | 'approved' | 'auto_hidden' | 'rejected' | 'taken_down' | 'removed_by_author';
  rejectReason?: string;
  createdAt: number;
  /** How many members who are none of the demo people have reacted, by reaction key. */
  otherReactions: Record<string, number>;
  reactions: Map<string, string>;
  reporters: Set<string>;
}

/** As the back end keeps them: the app puts them in order and leaves out what is off. */
export const REACTIONS = [
  { key: 'laugh', emoji: '😂', label: 'Made me laugh', enabled: true, order: 3 },
  { key: 'heart', emoji: '❤️', label: 'Sending love', enabled: true, order: 1 },
  { key: 'same', emoji: '🙋', label: 'Same here', enabled: true, order: 2 },
  { key: 'angry', emoji: '😡', label: 'That makes me angry', enabled: true, order: 5 },
  { key: 'strong', emoji: '💪', label: 'Stay strong', enabled: true, order: 4 },
  { key: 'clap', emoji: '👏', label: 'Well done', enabled: false, order: 6 },
];
