/*
 * Assigns each goal preset the icon for its chip and for the preview of the chosen goals. The
 * `Record` type makes the compiler demand an entry for every `GoalPreset`, so a lookup needs no
 * fallback.
 */
import type { GoalPreset } from '#features/profile/persona/personaOnboarding.ts';
import {
  BriefcaseIcon,
  CalendarCheckIcon,
  CompassIcon,
  GraduationCapIcon,
  HeartHandshakeIcon,
  HeartPulseIcon,
  type IconComponent,
  PaletteIcon,
  SmileIcon,
  WalletIcon,
} from '#ui/icons/icons.ts';

export const presetIcons: Record<GoalPreset, IconComponent> = {
  learning: GraduationCapIcon,
  creation: PaletteIcon,
  exploration: CompassIcon,
  work: BriefcaseIcon,
  habit: CalendarCheckIcon,
  finance: WalletIcon,
  health: HeartPulseIcon,
  emotion: SmileIcon,
  relationship: HeartHandshakeIcon,
};
