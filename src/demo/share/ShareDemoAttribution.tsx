/*
 * Renders a section with the addresses of the recording's source and licence under a translated
 * label. Whether the addresses become links is decided by the caller through a flag, not detected
 * here.
 */
import { useTranslation } from '#i18n/texts.ts';
import { ReadingDetails } from '#ui/common/ReadingDetails.tsx';

interface ShareDemoAttributionProps {
  /**
   * This and the licence are used as both the visible text and the link target, so they have to be
   * complete addresses.
   */
  source: string;
  license: string;
  /** False in the mini program, which can't open external pages. */
  linkable: boolean;
}

/** Shows the source and the licence of the sample recording. */
export function ShareDemoAttribution({ source, license, linkable }: ShareDemoAttributionProps) {
  const { t } = useTranslation();
  // Both entries go through this helper, so they are either both links or both plain text. Links
  // open a new tab, which keeps the shared page open, and send no referrer.
  const addressed = (address: string) =>
    linkable ? (
      <a href={address} target="_blank" rel="noreferrer">
        {address}
      </a>
    ) : (
      address
    );
  // The addresses may break at any character, since a long one without spaces would otherwise
  // overflow a narrow screen.
  return (
    <ReadingDetails label={t('ui2.miniProgram.demo.attributionToggle')}>
      <p>{t('ui2.miniProgram.demo.attribution')}</p>
      <dl className="grid gap-2">
        <div>
          <dt className="text-xs text-muted">{t('ui2.miniProgram.demo.sourceLabel')}</dt>
          <dd className="wrap-anywhere">{addressed(source)}</dd>
        </div>
        <div>
          <dt className="text-xs text-muted">{t('ui2.miniProgram.demo.licenseLabel')}</dt>
          <dd className="wrap-anywhere">{addressed(license)}</dd>
        </div>
      </dl>
    </ReadingDetails>
  );
}
