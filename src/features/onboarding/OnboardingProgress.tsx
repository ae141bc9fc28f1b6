import { useTranslation } from '#i18n/texts.ts';

export interface OnboardingProgressProps {
  /** Number of the current step, counted from 1. */
  current: number;
  total: number;
  label: string;
  /** If set, the steps are buttons. `index` counts from 0. */
  onSelect?: (index: number) => void;
  /** Names of the steps, for screen readers. */
  labels?: readonly string[];
  /** How many steps the user can select. */
  reachable?: number;
}

/** Shows the progress through the steps. With `onSelect`, the user can go back to an earlier step. */
export function OnboardingProgress({
  current,
  total,
  label,
  onSelect,
  labels = [],
  reachable = current,
}: OnboardingProgressProps) {
  const { t } = useTranslation();
  const name = t('onboard.progressFive', { current, total });
  const steps = Array.from({ length: total }, (_, index) => index);
  const filled = (index: number) => index < current || undefined;

  return (
    <div className="vl-onboarding__progress">
      <p>{label}</p>
      {onSelect ? (
        <nav aria-label={name}>
          {steps.map((index) => {
            const stepName = `${index + 1} / ${total} · ${labels[index] ?? index + 1}`;
            const isCurrent = index === current - 1;
            return (
              <button
                key={index}
                type="button"
                data-filled={filled(index)}
                aria-label={stepName}
                aria-current={isCurrent ? 'step' : undefined}
                disabled={isCurrent || index >= reachable}
                onClick={() => onSelect(index)}
              />
            );
          })}
        </nav>
      ) : (
        <div
          role="progressbar"
          aria-label={name}
          aria-valuemin={0}
          aria-valuemax={total}
          aria-valuenow={current}
        >
          {steps.map((index) => (
            <span key={index} data-filled={filled(index)} />
          ))}
        </div>
      )}
    </div>
  );
}
