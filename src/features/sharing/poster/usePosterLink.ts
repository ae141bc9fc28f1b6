import { sharePageUrl } from '../sharePageUrl.ts';
import { recordContentFailure } from '#transport/telemetry/behaviorAnalytics.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { shareApi } from '#models/shares/api.ts';

interface PosterLink {
  url: string;
  /** Absent for a link that was there before. */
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

/** The link that the code on a poster holds: a new one for every poster. */
export const usePosterLink = (momentId: number, quote: string, presetUrl?: string) =>
  useLoaded(JSON.stringify([momentId, quote, presetUrl]), () =>
    presetUrl ? Promise.resolve<PosterLink>({ url: presetUrl }) : createLink(momentId),
  );
