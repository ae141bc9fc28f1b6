import { lazyPart } from '#ui/page/lazyPart.tsx';
import { ChatStandIn } from './ChatStandIn.tsx';

/** The chat as a part of something else, which loads when it is first shown. */
export const EmbeddedChat = lazyPart(
  'profile-chat',
  async () => (await import('./ProfileChatPage.tsx')).default,
  ChatStandIn,
);
