/*
 * Derives the progress and the translated texts from two props and hands them to the card, which
 * does the displaying. It keeps no state, and the handlers pass through unchanged.
 */
import { useTranslation } from '#i18n/texts.ts';
import { PersonaCodesWheel } from '../persona/PersonaCodesWheel.tsx';
import { ColdStartEntryCard } from './ColdStartEntryCard.tsx';

interface ColdStartEntryProps {
  /**
   * May be empty: the greeting then uses a general word for the user.
   */
  nickname: string;
  /** Whether the user has answered the questions about their personality, the first of two tasks. */
  hasTendency: boolean;
  onContinue: () => void;
  onLater?: () => void;
}

/** Invites a user without a persona to answer the questionnaire. */
export function ColdStartEntry({ nickname, hasTendency, ...handlers }: ColdStartEntryProps) {
  const { t } = useTranslation();
  // Only the first task can be done here, so this is 0 or 1, and the lock badge shows 2 or 1
  // remaining tasks.
  const done = hasTendency ? 1 : 0;
  return (
    <ColdStartEntryCard
      {...handlers}
      done={done}
      wheel={<PersonaCodesWheel />}
      texts={{
        preview: t('profileCold.previewEyebrow'),
        lock: t('profileCold.lockBadge', { n: 2 - done }),
        hey: t('profileCold.hey', { name: nickname || t('profileCold.friend') }),
        youAre: t('profileCold.youAre'),
        start: t('profileCold.startTitle'),
        title: t('profileCold.heroTop'),
        progress: t('profileCold.progressLabel'),
        tasks: [t('profileCold.task1Title'), t('profileCold.task2Title')],
        done: t('profileCold.stepDone'),
        go: t('profileCold.go'),
        action: t(hasTendency ? 'profileCold.next' : 'profileCold.entryCta'),
        later: t('profileCold.later'),
      }}
    />
  );
}
