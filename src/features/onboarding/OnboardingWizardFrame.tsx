/*
 * Lays out one screen and handles the move to the next one. The caller chooses the optional
 * buttons through the props that it passes. `stepKey` identifies the screen: when it changes, the
 * page scrolls up, the title takes the focus and the content is mounted anew. The footer's
 * previous button and the phone's Back key share one action.
 */
import { type ReactNode, useEffect, useId, useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { useNativeBackAction } from '#routing/nativeBack.ts';
import { Button } from '#ui/base/Button.tsx';
import { ArrowLeftIcon } from '#ui/icons/icons.ts';
import { LanguageMenu } from '#ui/page/LanguageMenu.tsx';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { OnboardingProgress, type OnboardingProgressProps } from './OnboardingProgress.tsx';
import './wizardFrame.css';

interface OnboardingWizardFrameProps {
  /**
   * Must differ between screens and stay the same while one is open. A change during input would
   * discard the state of the content and take the focus away from the field.
   */
  stepKey: string;
  progress: OnboardingProgressProps;
  title: ReactNode;
  /** If set, shows a button for users who already have another account. */
  onUseOtherAccount?: () => void;
  /** If set, shows a button that skips the screen. */
  onSkip?: () => void;
  /**
   * Has an effect only together with `onSkip`.
   */
  skipDisabled?: boolean;
  previous?: { label: string; onClick: () => void; disabled?: boolean };
  /** The button to the next screen. */
  next: ReactNode;
  children: ReactNode;
}

/** Shows a screen of the onboarding with its title, progress and buttons. */
export function OnboardingWizardFrame({
  stepKey,
  progress,
  title,
  onUseOtherAccount,
  onSkip,
  skipDisabled,
  previous,
  next,
  children,
}: OnboardingWizardFrameProps) {
  const { t } = useTranslation();
  const titleId = useId();
  const heading = useRef<HTMLHeadingElement>(null);

  // Runs on mount and for each new screen. The focus lets screen readers read the new title, and
  // `preventScroll` keeps the page at the top. The heading needs its `tabIndex` of -1, because a
  // plain heading can't take the focus.
  useEffect(() => {
    window.scrollTo(0, 0);
    heading.current!.focus({ preventScroll: true });
  }, [stepKey]);
  // The handler reads `previous!`, so it relies on the first argument to keep it from running when
  // there is no previous action.
  useNativeBackAction(previous !== undefined, () => {
    // While an answer is being saved, the phone's Back key does nothing, like the disabled button.
    if (!previous!.disabled) previous!.onClick();
  });

  // Without a previous action, an empty `span` takes the place of the button, so the footer keeps
  // two children and the next button stays the second one.
  return (
    <main className="vl-onboarding" data-step={stepKey} data-subject={stepKey}>
      <header className="vl-onboarding__header">
        <OnboardingProgress {...progress} />
        <div className="ml-auto flex max-w-full flex-wrap items-center justify-end gap-1">
          <LanguageMenu />
          {onUseOtherAccount && (
            <Button variant="ghost" onClick={onUseOtherAccount}>
              {t('onboard.otherAccount')}
            </Button>
          )}
          {onSkip && (
            <Button variant="ghost" data-onboarding-skip disabled={skipDisabled} onClick={onSkip}>
              {t('homeGuide.skip')}
            </Button>
          )}
        </div>
      </header>
      <PageFrame width="read" className="vl-onboarding__page">
        <PageHeader
          titleSlot={
            <h1 ref={heading} id={titleId} tabIndex={-1} className="vl-onboarding__title">
              {title}
            </h1>
          }
        />
        <section key={stepKey} aria-labelledby={titleId} className="vl-onboarding__content">
          {children}
        </section>
      </PageFrame>
      <footer className="vl-onboarding__footer">
        {previous ? (
          <Button
            variant="ghost"
            size="lg"
            data-onboarding-previous
            disabled={previous.disabled}
            onClick={previous.onClick}
          >
            <ArrowLeftIcon size={16} />
            {previous.label}
          </Button>
        ) : (
          <span />
        )}
        {next}
      </footer>
    </main>
  );
}
