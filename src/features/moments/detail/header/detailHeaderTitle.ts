import { isSettled } from '#models/moments/moment.ts';
import { t } from '#i18n/texts.ts';
import type { MomentWorkspace } from '../useMomentWorkspace.ts';

/** The title above a moment. One that is still being processed may have none yet. */
export function detailHeaderTitle({
  moment,
  processing,
  title: { aiTitle, displayTitle },
}: MomentWorkspace): string {
  const isUntitled = moment && !moment.title.trim() && !aiTitle;
  if (!isUntitled || (!processing && isSettled(moment))) return displayTitle;
  return t(moment.type === 'conversation' ? 'detail.untitledRecording' : 'detail.untitled');
}
