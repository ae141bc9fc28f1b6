/*
 * Turns a completed questionnaire into the props of `PersonaResultView`, adding the translated
 * texts, the image and the buttons. The personality and the starting point are handled separately:
 * if `state` lacks one of them, its prop stays empty and the view omits that part.
 */
import type { ProfileOnboarding } from '#features/profile/persona/personaOnboarding.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { PersonaImage } from '../persona/PersonaImage.tsx';
import { type GoalLabels, goalLabelsOf } from './chosenGoals.ts';
import { PersonaResultView } from './PersonaResultView.tsx';

interface PersonaResultCardProps {
  /** The completed questionnaire. */
  state: ProfileOnboarding;
  /** Labels of goals that are missing in `state`. */
  goalLabels: GoalLabels;
  /**
   * May be empty; the greeting then uses a general word from the translations.
   */
  nickname: string;
  onEnter: () => void;
  /**
   * Without it, only the button that calls `onEnter` is shown.
   */
  onShare?: () => void;
}

/** Shows the persona that results from the user's answers. */
export function PersonaResultCard({
  state,
  goalLabels,
  nickname,
  onEnter,
  onShare,
}: PersonaResultCardProps) {
  const { t } = useTranslation();
  const { personality, starting_point: start } = state;
  // The later spread wins, so a label in `state` replaces an older one for the same preset.
  const labels = { ...goalLabels, ...goalLabelsOf(state) };
  // Keeps the order of `presets` and puts the user's own goal last. A preset without a label gives
  // undefined, and the own goal may be missing or empty; the `flatMap` below drops these, as an
  // empty array adds no item. Labels 'A' and undefined with the own goal 'Sing' become ['A',
  // 'Sing'].
  const goals = [...(start?.presets.map((preset) => labels[preset]) ?? []), start?.custom_goal];
  return (
    <PersonaResultView
      persona={
        personality && {
          ...personality,
          image: <PersonaImage imageKey={personality.image_key} code={personality.code} />,
          hey: t('profileCold.hey', { name: nickname || t('profileCold.friend') }),
          youAre: t('profileCold.youAre'),
        }
      }
      start={
        start && {
          title: t('profileCold.startTitle'),
          sentence: start.sentence,
          goalsLabel: t('profileCold.task2Title'),
          goals: goals.flatMap((goal) => goal || []),
        }
      }
      legal={t('profileCold.disclaimer')}
    >
      {onShare && (
        <Button variant="secondary" size="lg" onClick={onShare}>
          {t('profileShare.title')}
        </Button>
      )}
      <Button size="lg" onClick={onEnter}>
        {t('profileCold.enter')}
      </Button>
    </PersonaResultView>
  );
}
