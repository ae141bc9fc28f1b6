import { t } from '#i18n/texts.ts';
import type { ProfileChatToolCall } from '../chat/records.ts';
import { isWriteTool } from '../proposals/proposedTool.ts';

type Call = Pick<ProfileChatToolCall, 'server' | 'tool'>;

const isWebTool = (server: string, name: string): boolean =>
  server.toLowerCase() === 'web' || name.startsWith('web_') || name.includes('webpage');

/** Returns a text for the user that describes a tool call. */
export function toolCallLabel({ server, tool }: Call): string {
  const name = tool.replace(/^(assistant|vorlane|web)(__|[.:/])/, '');
  const own = t(`assistant.tools.${name}`, { defaultValue: '' });
  if (own) return own;
  if (isWebTool(server, name)) return t('assistant.toolFallback.web');
  if (server === 'vorlane' || name.startsWith('vorlane_'))
    return t(`assistant.toolFallback.${isWriteTool(name) ? 'write' : 'read'}`);
  if (server === 'assistant' || server === 'harness') return t('assistant.toolFallback.assistant');
  // Use the same name as the proposal that the user has approved.
  return t(`proposalPreview.tools.${name}`, { defaultValue: name.replaceAll('_', ' ') });
}
