import { lazyPart } from '#ui/page/lazyPart.tsx';
import { ChatStandIn } from './ChatStandIn.tsx';

/** The chat as part of another page. Its code is loaded at the first use. */
export const EmbeddedChat = lazyPart(
  'profile-chat',
  async () => (await import('./ProfileChatPage.tsx')).default,
  ChatStandIn,
);
