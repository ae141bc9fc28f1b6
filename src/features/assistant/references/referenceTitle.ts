import { t } from '#i18n/texts.ts';
import type { ProfileChatReference } from '../chat/records.ts';

/** Returns the title of a source, or the name of its kind if the source has no title. */
export const referenceTitle = ({ title, source }: ProfileChatReference): string =>
  title || t(`chat.referenceSource.${source}`);
