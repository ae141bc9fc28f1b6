/*
 * Renders a fixed list of capabilities, each a translated title beside a decorative icon that
 * screen readers skip.
 */
import type { ComponentType } from 'react';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import {
  AudioLinesIcon,
  LanguagesIcon,
  MonitorSmartphoneIcon,
  PersonIcon,
  RadioIcon,
} from '#ui/icons/icons.ts';
import { MemoryGlyph } from '#ui/icons/MemoryGlyph.tsx';

/**
 * The order is the order of display. Each title key also serves as the React key, so it must be
 * unique in the list.
 */
const capabilities: readonly [titleKey: TextKey, glyph: ComponentType<{ size?: number }>][] = [
  ['info.cap.multilingual.title', LanguagesIcon],
  ['info.cap.voiceprint.title', AudioLinesIcon],
  ['info.cap.memory.title', MemoryGlyph],
  ['info.cap.profile.title', PersonIcon],
  ['info.cap.live.title', RadioIcon],
  ['info.cap.devices.title', MonitorSmartphoneIcon],
];

export function CapabilityList() {
  const { t } = useTranslation();
  // `Glyph` needs its capital letter: JSX would treat a lowercase name as an HTML element and not
  // as the component from the list.
  return (
    <ul className="vl-landing__capabilities">
      {capabilities.map(([titleKey, Glyph]) => (
        <li key={titleKey} className="flex items-baseline gap-3">
          <span aria-hidden className="translate-y-0.5 text-accent">
            <Glyph size={16} />
          </span>
          {t(titleKey)}
        </li>
      ))}
    </ul>
  );
}
