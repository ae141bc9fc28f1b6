import { useTranslation } from '#i18n/texts.ts';

export interface OnboardingProgressProps {
  /** Counts from one. */
  current: number;
  total: number;
  label: string;
  /** Makes the steps buttons. */
  onSelect?: (index: number) => void;
  /** A name for each step. */
  labels?: readonly string[];
  /** How many of the steps can be chosen. */
  reachable?: number;
}

/** How far the user has come, with a way to the steps that were passed. */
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
          // oxlint-disable-next-line jsx-a11y/prefer-tag-over-role -- a progress element draws no steps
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
