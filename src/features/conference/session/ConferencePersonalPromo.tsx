/*
 * Renders one link to the public info page, so that the whole box can be clicked. It opens in a
 * new tab, which leaves the conference page and its state in place. The mark comes from the skin,
 * with `BrandMark` as the fallback.
 */
import { useTranslation } from '#i18n/texts.ts';
import { publicPageUrl } from '#routing/newWindow.ts';
import { appRoutes } from '#routing/paths.ts';
import { BrandMark } from '#ui/brand/BrandMark.tsx';
import { ArrowUpRightIcon } from '#ui/icons/icons.ts';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';

/** Shows visitors of a conference what they could do with the application themselves. */
export function ConferencePersonalPromo() {
  const { t } = useTranslation();
  // If the row is too narrow for the mark, 8rem of text and the action, the action wraps to the
  // next line, because it may not shrink.
  return (
    <a
      href={publicPageUrl(appRoutes.info)}
      target="_blank"
      rel="noopener noreferrer"
      className="flex min-w-0 flex-wrap items-center gap-2 rounded-md border border-line px-3 py-2 text-xs text-muted transition-colors hover:bg-surface hover:text-ink [&>svg]:shrink-0"
    >
      <SkinSlot name="brand.mark" size={16} fallback={<BrandMark size={16} />} />
      <span className="min-w-0 flex-1 basis-[8rem]">
        <b className="block font-medium text-ink">{t('conference.personalPromo.title')}</b>
        {t('conference.personalPromo.description')}
      </span>
      <span className="flex shrink-0 items-center gap-0.5 font-medium whitespace-nowrap text-accent">
        {t('conference.personalPromo.action')}
        <ArrowUpRightIcon size={13} />
      </span>
    </a>
  );
}
