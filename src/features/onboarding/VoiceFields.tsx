/*
 * Loads the voiceprints and then offers a recorder that replaces the user's earlier one. The
 * recorder reports its phase through `noteVoice` to the wizard store, where the screen around it
 * reads how the next button should behave. A registered voiceprint leads straight to the summary,
 * without `saveScreen`.
 */
import { useEffect } from 'react';
import { useStore } from 'zustand';
import { selfVoiceprint } from '#features/speakers/voiceprints/selfVoiceprint.ts';
import { useVoiceprintStore } from '#features/speakers/voiceprints/store.ts';
import { VoiceprintRecorder } from '#features/speakers/voiceprints/VoiceprintRecorder.tsx';
import { useTranslation } from '#i18n/texts.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { noteVoice, showScreen, type WizardStore } from './wizardStore.ts';

interface VoiceFieldsProps {
  store: WizardStore;
  /** Id of the form that saves the voiceprint. The button to the next screen submits this form. */
  formId: string;
}

/** Lets the user record a voiceprint. It replaces an earlier one. */
export function VoiceFields({ store, formId }: VoiceFieldsProps) {
  const { t } = useTranslation();
  const showToast = useToast();
  // Selects only the name, so that the recorder's own reports to the store don't render this
  // component again.
  const name = useStore(store, ({ values }) => values.display_name);
  const { items: value, error, load, upsert } = useVoiceprintStore();
  const reload = () => load({ force: true });
  // Loads again whenever the screen opens, since the list decides which voiceprint is replaced.
  // `void` keeps the promise from being returned to React as a cleanup function.
  useEffect(() => void load({ force: true }), [load]);

  // The change of screen comes last because it removes this component.
  function finish(voiceprint: Voiceprint): void {
    upsert(voiceprint);
    showToast(t('settings.vpRegistered'), 'success');
    showScreen(store, 'summary');
  }

  return (
    <LoadedView
      loaded={{ value, error, reload }}
      variant="inline"
      placeholder={<output className="text-muted">{t('onboard.loading')}</output>}
    >
      {(items) => {
        const earlier = selfVoiceprint(items);
        return (
          <>
            {earlier && <p className="text-muted">{t('onboard.replaceSelfHint')}</p>}
            <VoiceprintRecorder
              onboarding
              presentation="guide"
              defaultSubject="self"
              subjectLocked
              defaultDisplayName={name.trim() || t('settings.vpDefaultLabel')}
              replaceTarget={earlier}
              submitFormId={formId}
              onNavigationChange={(voice) => noteVoice(store, voice)}
              onRegistered={finish}
            />
          </>
        );
      }}
    </LoadedView>
  );
}
