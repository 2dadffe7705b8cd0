import { useRoute } from '@react-navigation/native';
import { useEffect } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { emergencyCard, openOutcome } from '#/navigation';

/** When the session ends, an alarm can neither be followed nor answered: the 999 card takes the page's place. */
export function useNeedsSession(address?: string | null) {
  const hasSession = useAuth().token !== null;
  const { key } = useRoute();
  useEffect(() => {
    if (!hasSession) void openOutcome({ ...emergencyCard, params: address ? { address } : undefined }, key);
  }, [hasSession]);
}
