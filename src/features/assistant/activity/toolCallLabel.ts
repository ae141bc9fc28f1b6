import { t } from '#i18n/texts.ts';
import type { ProfileChatToolCall } from '../chat/records.ts';
import { isWriteTool } from '../proposals/proposedTool.ts';

type Call = Pick<ProfileChatToolCall, 'server' | 'tool'>;

const isWebTool = (server: string, name: string): boolean =>
  server.toLowerCase() === 'web' || name.startsWith('web_') || name.includes('webpage');

/** What the assistant does with a tool, in the user's words. */
export function toolCallLabel({ server, tool }: Call): string {
  const name = tool.replace(/^(assistant|vorlane|web)(__|[.:/])/, '');
  const own = t(`assistant.tools.${name}`, { defaultValue: '' });
  if (own) return own;
  if (isWebTool(server, name)) return t('assistant.toolFallback.web');
  if (server === 'vorlane' || name.startsWith('vorlane_'))
    return t(`assistant.toolFallback.${isWriteTool(name) ? 'write' : 'read'}`);
  if (server === 'assistant' || server === 'harness') return t('assistant.toolFallback.assistant');
  // What was proposed before is called the same once it is done.
  return t(`proposalPreview.tools.${name}`, { defaultValue: name.replaceAll('_', ' ') });
}
