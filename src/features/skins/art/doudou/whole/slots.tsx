/*
 * Assembles the complete table of drawings for the cat skin. The order matters, because a later
 * key replaces an earlier one: the shared sets come first, and the entries for 'icon.momentType'
 * and 'summary.icon' below them win over theirs. In the same way, 'empty.generic' stands after
 * emptyPages, so that its default size of 96 holds. The mascot fills most places where a figure is
 * shown, and the chat avatar passes speaking on as playing.
 */
import { BrandMark } from '#ui/brand/BrandMark.tsx';
import type { Drawings } from '../../shared/drawings.ts';
import { emptyPages } from '../../shared/emptyPages.tsx';
import { momentIcon } from '../../shared/momentIcon.tsx';
import { summaryIcon } from '../../shared/summaryIcon.tsx';
import { glyphSlots, playerSlots } from '../chosenParts.tsx';
import { DoudouNavTile } from '../DoudouNavTile.tsx';
import { DoudouMascot } from '../mascot/DoudouMascot.tsx';
import { doudouMomentGlyphs } from '../momentGlyphs.tsx';
import { doudouSummaryGlyphs } from '../summaryGlyphs.tsx';
import { DoudouAmbience } from './DoudouAmbience.tsx';
import { DoudouTalkingAvatar } from './DoudouTalkingAvatar.tsx';
import { DoudouRadarMarker, DoudouRadarPath } from './radar.tsx';

/**
 * Its default of 120 counts where emptyPages passes no size; 'empty.generic' hands over a size
 * each time.
 */
const RestingMascot = ({ size = 120 }) => <DoudouMascot size={size} decorative />;

/** The drawings of this skin show an orange cat. */
export const slots: Drawings = {
  ...playerSlots,
  ...glyphSlots,
  'chrome.ambience': DoudouAmbience,
  'icon.momentType': momentIcon(14, doudouMomentGlyphs),
  'brand.mark': BrandMark,
  'record.idle.companion': ({ state }) => (
    <DoudouMascot size="lg" fluid decorative animated={state === 'idle'} />
  ),
  'record.processing': ({ size = 96 }) => <DoudouMascot size={size} animated decorative />,
  'auth.companion': ({ size = 180 }) => <DoudouMascot size={size} animated decorative eager />,
  ...emptyPages(RestingMascot),
  'empty.generic': ({ size = 96 }) => <RestingMascot size={size} />,
  'chat.assistant.avatar': ({ size = 40, speaking }) => (
    <DoudouTalkingAvatar size={size} playing={speaking} />
  ),
  'nav.icon': DoudouNavTile,
  'summary.icon': summaryIcon(26, doudouSummaryGlyphs),
  'profile.radar.path': DoudouRadarPath,
  'profile.radar.marker': DoudouRadarMarker,
};
