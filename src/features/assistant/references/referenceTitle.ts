import { t } from '#i18n/texts.ts';
import type { ProfileChatReference } from '../chat/records.ts';

/** What a source is called, or else where it comes from. */
export const referenceTitle = ({ title, source }: ProfileChatReference): string =>
  title || t(`chat.referenceSource.${source}`);
