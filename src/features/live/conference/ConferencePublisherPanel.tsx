import { lazyPart } from '#ui/page/lazyPart.tsx';

/**
 * Sends the picture and sound of a session to its audience. Loaded only when needed, because few recordings have an
 * audience.
 */
export const ConferencePublisherPanel = lazyPart(
  'conference-publisher',
  async () =>
    (await import('#features/broadcast/publisher/ConferencePublisherPanel.tsx'))
      .ConferencePublisherPanel,
);
