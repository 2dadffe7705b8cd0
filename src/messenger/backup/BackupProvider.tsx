import { createContext, type ReactNode, useContext, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { config } from '#/base/config';
import { useAuth } from '../chat/AuthProvider';
import { ChatContext } from '../chat/ChatProvider';
import { records } from '../core/recordStore';
import { TileContext } from '../seams/tileSeams';
import { type Backup, createBackup } from './backup';
import { createBackupClient } from './backupClient';
import { FirstSaveBackupSheet } from './FirstSaveBackupSheet';

const BackupContext = createContext<Backup | null>(null);

/** Keeps the backup of the chats around it, and asks whether there shall be one. */
export function BackupProvider({ children }: { children: ReactNode }) {
  const chats = useContext(ChatContext);
  const { auth } = useAuth();
  const seams = useContext(TileContext);
  const present = useRef(seams);
  const [backup, setBackup] = useState<Backup | null>(null);
  const { passwordChangedAt } = seams;

  useEffect(() => {
    present.current = seams;
  }, [seams]);

  useEffect(() => {
    if (!chats) return;
    const opened = createBackup({
      chats,
      records: records.of(chats.me),
      client: createBackupClient(config.messengerUrl),
      session: () => auth.get().session?.session,
      seams: () => present.current,
    });
    setBackup(opened);
    return () => {
      setBackup(null);
      opened.close();
    };
  }, [auth, chats]);

  useEffect(() => {
    if (passwordChangedAt) backup?.onPasswordChange();
  }, [backup, passwordChangedAt]);

  if (!backup) return null;
  return (
    <BackupContext value={backup}>
      {children}
      <FirstQuestion />
    </BackupContext>
  );
}

export function useBackup() {
  const backup = useContext(BackupContext);
  if (!backup) throw new Error('useBackup must be used within a BackupProvider');
  return { ...useSyncExternalStore(backup.subscribe, backup.get), ...backup.actions };
}

function FirstQuestion() {
  const { isAsking, needsPassword, isCopyLocked, enableBackup, declineBackup } = useBackup();
  return (
    isAsking && (
      <FirstSaveBackupSheet
        needsPassword={needsPassword}
        replacesCopy={isCopyLocked}
        onGotIt={enableBackup}
        onDecline={declineBackup}
      />
    )
  );
}
