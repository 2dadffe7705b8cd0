import type { CreateBackEnd } from '../backEnd.ts';
import { createAccount } from './account.ts';
import { createAuth } from './auth.ts';
import { createAvatar } from './avatar.ts';
import { createDevices } from './devices.ts';
import { createEmailChange } from './emailChange.ts';
import { createLauncher } from './launcher.ts';
import { createNotifications } from './notifications.ts';
import { createRelease } from './release.ts';
import { createSocialLinks } from './socialLinks.ts';
import { createTourCard } from './tourCard.ts';

export const MAIN_API: CreateBackEnd[] = [
  createAuth,
  createAccount,
  createEmailChange,
  createAvatar,
  createDevices,
  createNotifications,
  createLauncher,
  createTourCard,
  createSocialLinks,
  createRelease,
];
