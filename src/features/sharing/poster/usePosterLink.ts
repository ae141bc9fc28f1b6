import { shareApi } from '#models/shares/api.ts';
import { recordContentFailure } from '#transport/telemetry/behaviorAnalytics.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { sharePageUrl } from '../sharePageUrl.ts';

interface PosterLink {
  url: string;
  /** Undefined for a link that existed before the poster. */
  token?: string;
}

async function createLink(momentId: number): Promise<PosterLink> {
  try {
    const options = { channel: 'poster', include_recording: false } as const;
    const { token } = await shareApi.createShare(momentId, options);
    return { token, url: sharePageUrl(token) };
  } catch (failure) {
    recordContentFailure(momentId, 'share', 'link', failure);
    throw failure;
  }
}

/** Returns the link for the QR code on a poster. Without `presetUrl`, creates a new link for each poster. */
export const usePosterLink = (momentId: number, quote: string, presetUrl?: string) =>
  useLoaded(JSON.stringify([momentId, quote, presetUrl]), () =>
    presetUrl ? Promise.resolve<PosterLink>({ url: presetUrl }) : createLink(momentId),
  );
