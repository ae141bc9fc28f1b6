/*
 * Lays out a profile as one fixed picture: brand, greeting, personality, the chosen parts and a QR
 * code. It only renders what it is given. The parent decides in `shown` which parts appear and
 * holds the `ref`, through which the export finds the element to draw. Free text passes through
 * `fitting`, so that it is cut at the same character on the page and in the picture.
 */
import type { ReactNode, Ref } from 'react';
import type { ConversationFunction } from '#features/profile/conversationComposition.ts';
import { formatPercent } from '#i18n/formatPercent.ts';
import { useTranslation } from '#i18n/texts.ts';
import { publicPageUrl } from '#routing/newWindow.ts';
import { appRoutes } from '#routing/paths.ts';
import { BrandWordmark } from '#ui/brand/BrandWordmark.tsx';
import { posterLinkTarget } from '../poster/posterLinkTarget.ts';
import { QrCode } from '../QrCode.tsx';
import { fitting } from './fitting.ts';
import type { Portrait, PortraitPart } from './portrait.ts';
import './profilePoster.css';

export type ProfilePosterStyle = 'fresh' | 'deep';

/**
 * `shown.start` may be true only if `startingPoint` is set, because the text goes to `fitting`
 * unchecked and would throw there if undefined. The other parts fall back to empty lists.
 */
interface ProfilePosterProps extends Portrait {
  ref: Ref<HTMLDivElement>;
  /**
   * Written to `data-look`, through which the style sheet can tell the looks apart.
   */
  look: ProfilePosterStyle;
  /** The optional parts to show. The personality is always shown. */
  shown: Record<PortraitPart, boolean>;
  stamp: string;
}

/**
 * Endings of the CSS variables that colour the bar. For example, `relationship_emotion` is painted
 * with `--vl-composition-relationship`. The record type demands an entry for each purpose.
 */
const tones: Record<ConversationFunction, string> = {
  information_organization: 'information',
  exploration: 'exploration',
  decision: 'decision',
  action: 'action',
  relationship_emotion: 'relationship',
};

const Item = ({ label, children }: { label: string; children: ReactNode }) => (
  <li>
    <h3>{label}</h3>
    {children}
  </li>
);

/** Shows the user's profile as a poster of 1080 by 1920 pixels, the size of a phone's screen. */
export function ProfilePoster({
  ref,
  look,
  shown,
  stamp,
  name,
  personality,
  image,
  tone,
  startingPoint,
  shares = [],
  focus = [],
  keywords = [],
}: ProfilePosterProps) {
  const { t } = useTranslation();
  // Text below the bar for one share. `function` is a reserved word and can't name a variable, so
  // it is renamed while unpacking.
  const partOf = ({ function: purpose, percent }: (typeof shares)[number]) =>
    `${t(`profile.composition.functions.${purpose}`)} ${formatPercent(percent)}`;
  // The limits given to `fitting` count Latin letters, so the 36 of the title hold 18 Chinese
  // characters, and the ellipsis comes on top. Tags, topics and purposes serve as React keys, so
  // their lists must not contain duplicates. The shares use their percentage as `flexGrow`: a
  // share of 60 gets three times as much of the free space as one of 20. If no part is shown, the
  // list is left out entirely. The QR code leads to the info page, or to the download page if that
  // address is on the public site.
  return (
    <div ref={ref} className="vl-portrait" data-look={look} data-tone={tone}>
      <header className="vl-portrait__brand">
        <BrandWordmark />
        <span>{stamp}</span>
      </header>
      <p className="vl-portrait__hey">{t('profileCold.hey', { name: fitting(name, 40) })}</p>
      <h2 className="vl-portrait__title">{fitting(personality.title, 36)}</h2>
      <p className="vl-portrait__sentence">{fitting(personality.sentence, 104)}</p>
      <div className="vl-portrait__hero">
        {image}
        {[0, 1, 2].map((sparkle) => (
          <svg key={sparkle} className="vl-portrait__sparkle" viewBox="0 0 24 24" aria-hidden>
            <path d="M12 0c1.2 7.2 4.8 10.8 12 12-7.2 1.2-10.8 4.8-12 12-1.2-7.2-4.8-10.8-12-12C7.2 10.8 10.8 7.2 12 0Z" />
          </svg>
        ))}
        <ul className="vl-portrait__tags" aria-label={t('profileShare.poster.tags')}>
          {personality.tags.map((tag) => (
            <li key={tag}>{tag}</li>
          ))}
        </ul>
      </div>
      {Object.values(shown).includes(true) && (
        <ul className="vl-portrait__items">
          {shown.start && (
            <Item label={t('profileCold.startTitle')}>
              <p>“{fitting(startingPoint!, 96)}”</p>
            </Item>
          )}
          {shown.convo && (
            <Item label={t('profile.composition.title')}>
              <div className="vl-portrait__shares">
                {shares.map(({ function: purpose, percent }) => (
                  <span
                    key={purpose}
                    style={{
                      flexGrow: percent,
                      background: `rgb(var(--vl-composition-${tones[purpose]}))`,
                    }}
                  />
                ))}
              </div>
              <p className="vl-portrait__small">{shares.map(partOf).join(' · ')}</p>
            </Item>
          )}
          {shown.focus && (
            <Item label={t('profileShare.focus')}>
              <p className="vl-portrait__chips">
                {focus.map((topic) => (
                  <span key={topic}>{topic}</span>
                ))}
              </p>
            </Item>
          )}
          {shown.words && (
            <Item label={t('profileShare.poster.keywords')}>
              <p>{fitting(keywords.join(' · '), 96)}</p>
            </Item>
          )}
        </ul>
      )}
      <footer className="vl-portrait__footer">
        <p>{t('profileShare.poster.cta')}</p>
        <QrCode
          value={posterLinkTarget(publicPageUrl(appRoutes.info))}
          size={116}
          alt={t('profileShare.poster.qr')}
        />
      </footer>
    </div>
  );
}
