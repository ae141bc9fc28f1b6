import { useState } from 'react';
import { posterLinkTarget } from '#features/sharing/poster/posterLinkTarget.ts';
import { getPublicSiteOrigin } from '#hosts/facts.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import { appRoutes } from '#routing/paths.ts';
import { useSkinContext } from '#ui/palette/skinContext.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { conferenceDateRange } from '../dateRange.ts';
import { defaultBackground, renderConferenceQr } from './conferenceQr.ts';
import { renderPosterWithFallback } from './renderPoster.ts';

/** Returns the public address of a conference. */
export const conferenceShareUrl = (slug: string): string =>
  new URL(appRoutes.conference(slug), getPublicSiteOrigin()).href;

const qrPicture = async (text: string, background: string) =>
  (await renderConferenceQr(text, background)).toDataURL('image/png');

/**
 * Returns the poster and the QR codes of a conference. They are drawn again when their content or the theme changes.
 */
export function useConferencePoster(conference: ConferenceRecord, ownBackground: string) {
  const { t, language } = useTranslation();
  const { skinId, appearance } = useSkinContext();
  /** The background of the drawn poster. This is the default if the wanted background couldn't be loaded. */
  const [background, setBackground] = useState(defaultBackground);
  const link = conferenceShareUrl(conference.slug);
  const codeLink = posterLinkTarget(link);
  const says = {
    link: codeLink,
    title: conference.name,
    organizer: conference.organizer_display_name ?? '',
    dates: conferenceDateRange(conference),
    location: conference.location ?? '',
    scanLabel: t(codeLink === link ? 'conference.sharing.scan' : 'detail.imageBrandScan'),
  };
  const wanted = ownBackground || conference.cover_image_url;

  const poster = useLoaded(
    JSON.stringify([says, wanted, skinId, appearance, language]),
    async (signal) => {
      const drawn = await renderPosterWithFallback(says, wanted);
      if (!signal.aborted) setBackground(drawn.background);
      return drawn.png;
    },
  );
  const codes = useLoaded(`${link} ${background}`, async () => ({
    link: await qrPicture(link, background),
    poster: await qrPicture(codeLink, background),
  }));
  return { link, says, background, poster, codes };
}
