import { plainPage } from '#/ui/plainPage';

export const ShoutScreen = plainPage('Shout');
export const ShoutPostScreen = plainPage('ShoutPost');
export const ShoutComposeScreen = plainPage('ShoutCompose');
export const ShoutMineScreen = plainPage('ShoutMine');
export const FeedScreen = plainPage('Ovelo');
export const ComposeScreen = plainPage('OveloCompose');
export const MyPostsScreen = plainPage('OveloMyPosts');
export const MyOveloScreen = plainPage('OveloMy');
export const OveloAboutScreen = plainPage('OveloAbout');
export const OveloFaqScreen = plainPage('OveloFaq');
