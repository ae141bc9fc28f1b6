/*
 * Turns a provider's permission identifier into translated text, and falls back to the raw
 * identifier if there is no translation.
 */
import { t } from '#i18n/texts.ts';

const labels = {
  offline_access: 'offlineAccess',
  'im:message.send_as_user': 'sendAsUser',
  'im:message:send_as_bot': 'sendAsBot',
  'im:message': 'messages',
  'im:chat:readonly': 'readChats',
  'docx:document': 'docs',
  'docx:document:readonly': 'readDocs',
  'docx:document.block:convert': 'docsConvert',
  'calendar:calendar': 'calendar',
  'calendar:calendar:readonly': 'readCalendar',
  'drive:drive': 'drive',
  'drive:drive:readonly': 'readDrive',
  'contact:user.base:readonly': 'contactBasic',
} as const;

/**
 * Looks at own keys only. With the `in` operator, a scope named "toString" would pass as known and
 * produce a broken translation key.
 */
const isKnown = (scope: string): scope is keyof typeof labels => Object.hasOwn(labels, scope);

/** Returns a text for the user that describes a permission. */
export const connectorScopeLabel = (scope: string): string =>
  isKnown(scope) ? t(`assistant.settings.connectors.scopeLabels.${labels[scope]}`) : scope;
