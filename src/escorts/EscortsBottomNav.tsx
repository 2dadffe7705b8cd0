import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useEffectEvent, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { ignoreFailure } from '#/base/inBackground';
import { type Tab, TabRow } from '#/ui/parts/TabRow';
import { getConversations } from './enquiries/client';

const POLL_MS = 60000;

const TABS: readonly Tab[] = [
  { route: 'EscortsBrowse', label: 'escortsNav.browse', icon: 'search-outline', activeIcon: 'search' },
  { route: 'Escorts', label: 'escortsNav.profile', icon: 'person-outline', activeIcon: 'person' },
  {
    route: 'EscortsEnquiries',
    label: 'escortsNav.enquiries',
    icon: 'chatbubble-ellipses-outline',
    activeIcon: 'chatbubble-ellipses',
  },
  { route: 'EscortsMy', label: 'escortsNav.my_escorts', icon: 'sparkles-outline', activeIcon: 'sparkles' },
];

interface Props {
  active: string;
  /** Called when the number of unread messages has grown while the page is in front. */
  onNews?(): void;
}

/** The bottom bar of the listings' main pages; each draws its own. */
export function EscortsBottomNav({ active, onNews }: Props) {
  const unread = useEscortsUnread(onNews);
  return <TabRow tabs={TABS} active={active} counts={{ EscortsEnquiries: unread }} />;
}

/** The number of unread messages, loaded when the page comes to the front and then once a minute. */
function useEscortsUnread(onNews?: () => void): number {
  const { token } = useAuth();
  const [unread, setUnread] = useState(0);
  const [news, setNews] = useState(0);
  const tellNews = useEffectEvent(() => onNews?.());
  useEffect(() => {
    if (news > 0) tellNews();
  }, [news]);
  useFocusEffect(
    useCallback(() => {
      if (!token) return;
      let isCurrent = true;
      let known = Number.POSITIVE_INFINITY;
      const load = async () => {
        const enquiries = await getConversations(token).catch(ignoreFailure);
        if (!enquiries || !isCurrent) return;
        const total = enquiries.reduce((sum, { unread: count = 0 }) => sum + count, 0);
        setUnread(total);
        if (total > known) setNews((count) => count + 1);
        known = total;
      };
      void load();
      const timer = setInterval(load, POLL_MS);
      return () => {
        isCurrent = false;
        clearInterval(timer);
      };
    }, [token]),
  );
  return unread;
}
