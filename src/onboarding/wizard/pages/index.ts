import type { ComponentType } from 'react';
import type { PageProps } from '../page';
import type { SignupState } from '../state';
import { AboutYouPage } from './AboutYouPage';
import { EmailCodePage } from './EmailCodePage';
import { FacePage } from './FacePage';
import { MobilePage } from './MobilePage';
import { NameHandlePage } from './NameHandlePage';
import { NotApprovedPage } from './NotApprovedPage';
import { PassportPage } from './PassportPage';
import { PendingPage } from './PendingPage';
import { RulesPage } from './RulesPage';
import { SendingPage } from './SendingPage';
import { VerificationFailedPage } from './VerificationFailedPage';
import { WelcomeBackPage } from './WelcomeBackPage';

const PAGES = {
  aboutYou: AboutYouPage,
  nameHandle: NameHandlePage,
  emailCode: EmailCodePage,
  mobileCode: MobilePage,
  passport: PassportPage,
  face: FacePage,
  rules: RulesPage,
  pending: PendingPage,
  welcomeBack: WelcomeBackPage,
  notApproved: NotApprovedPage,
};

export function pageFor({ step, verifyFailedOn, faceRecording }: SignupState): ComponentType<PageProps> {
  if (verifyFailedOn && (step === 'emailCode' || step === 'mobileCode')) return VerificationFailedPage;
  return step === 'face' && faceRecording ? SendingPage : PAGES[step];
}
