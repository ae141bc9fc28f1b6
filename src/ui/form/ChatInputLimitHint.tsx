import { useTranslation } from '#i18n/texts.ts';
import { CHAT_INPUT_LIMIT, chatInputTooLong } from './chatInputLimit.ts';

interface ChatInputLimitHintProps {
  /** The field refers to this id with `aria-describedby`. */
  id: string;
  /** Length of the message in graphemes. */
  count: number;
}

/** Shows how long a message is, and how long it may be. */
export function ChatInputLimitHint({ id, count }: ChatInputLimitHintProps) {
  const { t } = useTranslation();
  const isTooLong = count > CHAT_INPUT_LIMIT;
  return (
    <p id={id} className="px-3 text-end text-xs text-faint tabular-nums">
      {t('chatInputLimit.count', { count, limit: CHAT_INPUT_LIMIT })}
      {isTooLong && ' · '}
      <output className="text-danger">{isTooLong && chatInputTooLong()}</output>
    </p>
  );
}
