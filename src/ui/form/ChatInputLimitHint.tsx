import { useTranslation } from '#i18n/texts.ts';
import { CHAT_INPUT_LIMIT, chatInputTooLong } from './chatInputLimit.ts';

interface ChatInputLimitHintProps {
  /** Names the hint as the description of its field. */
  id: string;
  /** Of the characters, as a reader counts them. */
  count: number;
}

/** How much of its length a message has used up. */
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
