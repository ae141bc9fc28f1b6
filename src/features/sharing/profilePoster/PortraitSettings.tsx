/*
 * Shows a checkbox for each optional part that the profile has content for, and tabs for the look
 * of the poster. The component keeps no state: it draws `chosen` and `look` as given and passes
 * changes up through `onChoose` and `onLook`. A click therefore shows only once the parent has
 * stored the change and rendered again.
 */
import { type ReactNode, useId } from 'react';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { type PortraitPart, portraitParts } from './portrait.ts';
import type { ProfilePosterStyle } from './ProfilePoster.tsx';

/**
 * Keys of the title and the hint beside each checkbox. The record type makes a new part fail to
 * compile until it has both.
 */
const texts: Record<PortraitPart, [title: TextKey, hint: TextKey]> = {
  convo: ['profile.composition.title', 'profileShare.poster.compositionHint'],
  start: ['profileCold.startTitle', 'profileShare.poster.startHint'],
  focus: ['profileShare.focus', 'profileShare.poster.focusHint'],
  words: ['profileShare.poster.keywords', 'profileShare.poster.keywordsHint'],
};

interface ProfileShareOptionProps {
  title: string;
  description: string;
  on: boolean;
  onChange: (on: boolean) => void;
}

function ProfileShareOption({ title, description, on, onChange }: ProfileShareOptionProps) {
  // Several options are on the page at once, so each needs its own id to tie its label to its
  // checkbox.
  const id = useId();
  return (
    <div className="flex items-start gap-3 py-2">
      <input
        id={id}
        type="checkbox"
        checked={on}
        className="mt-1 size-4 accent-accent"
        onChange={({ target }) => onChange(target.checked)}
      />
      <label htmlFor={id} className="min-w-0 flex-1 text-sm">
        {title}
        <span className="block text-xs text-muted">{description}</span>
      </label>
    </div>
  );
}

/**
 * Order of the tabs. Each value also completes a text key and the `data-look` of its swatch, so a
 * new look needs a text and styles too.
 */
const looks: ProfilePosterStyle[] = ['fresh', 'deep'];

interface PortraitSettingsProps {
  /** Whether the profile has content for each part. */
  available: Record<PortraitPart, boolean>;
  /**
   * May be true for a part that isn't available. Such a part gets no checkbox, but its choice is
   * kept.
   */
  chosen: Record<PortraitPart, boolean>;
  onChoose: (part: PortraitPart, on: boolean) => void;
  look: ProfilePosterStyle;
  onLook: (look: ProfilePosterStyle) => void;
}

/** Lets the user choose the parts and the style of their profile poster. */
export function PortraitSettings({
  available,
  chosen,
  onChoose,
  look,
  onLook,
}: PortraitSettingsProps): ReactNode {
  const { t } = useTranslation();
  // Keeps the order of `portraitParts`. If nothing is left, the whole fieldset is omitted, so that
  // no legend stands alone.
  const parts = portraitParts.filter((part) => available[part]);
  return (
    <section aria-label={t('profileShare.poster.settings')} className="grid gap-3">
      {parts.length > 0 && (
        <fieldset>
          <legend className="vl-label">{t('profileShare.poster.contents')}</legend>
          {parts.map((part) => (
            <ProfileShareOption
              key={part}
              title={t(texts[part][0])}
              description={t(texts[part][1])}
              on={chosen[part]}
              onChange={(on) => onChoose(part, on)}
            />
          ))}
        </fieldset>
      )}
      <SegmentedTabs
        label={t('profileShare.poster.style')}
        value={look}
        onChange={onLook}
        tabs={looks.map((value) => ({
          value,
          label: (
            <span className="flex items-center gap-2">
              <span className="vl-portrait-swatch" data-look={value} aria-hidden />
              {t(`profileShare.poster.${value}`)}
            </span>
          ),
        }))}
      />
    </section>
  );
}
