/*
 * Shows tool calls as a row of small chips, one for each call, without grouping them. The icon and
 * colour carry the status for the eye, and the same status is repeated as text in the tooltip and
 * for screen readers.
 */
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { AlertIcon, CheckIcon } from '#ui/icons/icons.ts';
import type { ProfileChatToolCall } from '../chat/records.ts';
import { toolCallLabel } from './toolCallLabel.ts';

export function ToolCallChips({ calls }: { calls: ProfileChatToolCall[] }) {
  const { t } = useTranslation();
  // Avoids a labelled but empty list.
  if (calls.length === 0) return null;
  return (
    <ul aria-label={t('assistant.toolCalls')} className="flex flex-wrap gap-1.5">
      {calls.map((call) => {
        const label = toolCallLabel(call);
        const status = t(`assistant.toolStatus.${call.status}`);
        return (
          <li
            key={call.call_id}
            data-tooltip={`${label} · ${status}`}
            className={cn(
              'flex items-center gap-1.5 rounded-full bg-surface px-2.5 py-1 text-xs text-muted',
              isFailed(call) && 'text-danger',
            )}
          >
            <StatusIcon call={call} />
            {label}
            <span className="sr-only">{status}</span>
          </li>
        );
      })}
    </ul>
  );
}

/**
 * An unknown result counts as a failure, so such a call never gets the check mark.
 */
const isFailed = ({ status }: ProfileChatToolCall) => status === 'failed' || status === 'unknown';

/**
 * A call that has started but has no result yet spins. Whatever is neither started nor failed gets
 * the check mark.
 */
function StatusIcon({ call }: { call: ProfileChatToolCall }) {
  if (call.status === 'started') return <Spinner size={12} />;
  return isFailed(call) ? <AlertIcon size={12} /> : <CheckIcon size={12} />;
}
