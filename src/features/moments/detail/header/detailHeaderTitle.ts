import { t } from '#i18n/texts.ts';
import { isSettled } from '#models/moments/moment.ts';
import type { MomentWorkspace } from '../useMomentWorkspace.ts';

/** Returns the title in the header of a moment. An untitled moment gets a general title while it is being processed. */
export function detailHeaderTitle({
  moment,
  processing,
  title: { aiTitle, displayTitle },
}: MomentWorkspace): string {
  const isUntitled = moment && !moment.title.trim() && !aiTitle;
  if (!isUntitled || (!processing && isSettled(moment))) return displayTitle;
  return t(moment.type === 'conversation' ? 'detail.untitledRecording' : 'detail.untitled');
}
