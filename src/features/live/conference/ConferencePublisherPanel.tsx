import { lazyPart } from '#ui/page/lazyPart.tsx';

/** Sends the picture and the sound of a session to its audience. Few who record have one. */
export const ConferencePublisherPanel = lazyPart(
  'conference-publisher',
  async () =>
    (await import('#features/broadcast/publisher/ConferencePublisherPanel.tsx'))
      .ConferencePublisherPanel,
);
