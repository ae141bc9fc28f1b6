/*
 * Connects the suggestion actions of the store with toasts and a confirmation dialog. Each
 * callback fetches the store's functions with `getState` when it runs, so it doesn't have to be
 * recreated when the store changes. Failures end in a toast and a neutral result (an empty list,
 * false or nothing), so callers tell success from the returned value and not from an exception.
 */
import { useCallback, type ReactElement } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { openAppPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import type { SuggestionAcceptOverrides } from '../store/acceptance.ts';
import { usePersonalizationStore } from '../store/personalizationStore.ts';
import type { AcceptedSuggestion } from './actions/acceptedSuggestion.ts';
import type { Suggestion, SuggestionKind } from './suggestion.ts';

interface SuggestionActions {
  /** If the request fails, the toast contains `failureMessage`, or else the message of the error. */
  accept: (
    suggestions: readonly Suggestion[],
    overrides?: Record<string, SuggestionAcceptOverrides>,
    failureMessage?: string,
  ) => Promise<AcceptedSuggestion[]>;
  /** Asks the user to confirm. Resolves to whether the suggestion was dismissed. */
  dismiss: (suggestion: Suggestion) => Promise<boolean>;
  /** Has the service look for new suggestions. */
  refresh: (kinds?: readonly SuggestionKind[]) => Promise<void>;
  /**
   * Comes from the store and not from this hook, so it also reflects a refresh that another
   * component has started.
   */
  refreshing: boolean;
  /** The confirmation dialog. The component that uses this hook has to render it. */
  confirmDialog: ReactElement;
}

/**
 * Returns functions that accept, dismiss and refresh suggestions. They show the result or the error in a toast, and
 * never throw.
 */
export function useSuggestionActions(): SuggestionActions {
  const { t } = useTranslation();
  const show = useToast();
  const report = useErrorToast();
  const [confirm, confirmDialog] = useConfirm();
  const refreshing = usePersonalizationStore((store) => store.refreshingSuggestions);

  // One call can show up to three toasts: for the success, for a voiceprint that wasn't linked and
  // for a skipped suggestion.
  const accept = useCallback<SuggestionActions['accept']>(
    async (suggestions, overrides = {}, failureMessage) => {
      // An empty list resolves at once, without a request or a toast.
      if (suggestions.length === 0) return [];
      const { acceptSuggestions } = usePersonalizationStore.getState();
      try {
        const { accepted, skipped } = await acceptSuggestions(suggestions, overrides);
        if (accepted.length > 0) {
          const isInProfile = suggestions.some(
            ({ kind }) => kind === 'user_todo' || kind === 'profile_goal',
          );
          const view = {
            label: t('common.view'),
            onClick: () => openAppPath(`${appRoutes.profile}?tab=actions`),
          };
          show(t('suggestions.accepted'), 'success', isInProfile ? { action: view } : undefined);
        }
        // True if the caller asked to link the voiceprint of a person, and the person was accepted
        // but came back without a linked voiceprint. The overrides are keyed by suggestion id.
        const lostVoice = accepted.some(
          ({ suggestion_id, relation, linked_voiceprint }) =>
            relation && overrides[suggestion_id]?.also_link_voiceprint && !linked_voiceprint,
        );
        if (lostVoice) show(t('suggestions.linkSourceVoiceprintSkipped'), 'info');
        // Takes the first reason in the order of the request, so there is one toast however many
        // were skipped. If the second and third of three suggestions are skipped, the reason of
        // the second is shown.
        const reason = suggestions
          .map(({ suggestion_id }) => skipped[suggestion_id])
          .find((each) => each !== undefined);
        if (reason) show(t(`suggestions.skip.${reason}`), 'info');
        return accepted;
      } catch (failure) {
        // An aborted request gives no toast, but it also resolves to an empty list.
        if (!isAbortError(failure)) report(failure, { message: failureMessage });
        return [];
      }
    },
    [t, show, report],
  );

  const dismiss = useCallback<SuggestionActions['dismiss']>(
    async (suggestion) => {
      // For a person, the dialog asks whether not to add them, instead of whether to dismiss a
      // suggestion.
      const isPerson = suggestion.kind === 'profile_relation';
      const isMeant = await confirm({
        title: t(isPerson ? 'suggestions.doNotAddConfirm' : 'suggestions.dismissConfirm'),
        confirmLabel: t(isPerson ? 'suggestions.doNotAdd' : 'suggestions.dismiss'),
        danger: true,
      });
      if (!isMeant) return false;
      try {
        await usePersonalizationStore.getState().dismissSuggestion(suggestion);
        return true;
      } catch (failure) {
        report(failure);
        return false;
      }
    },
    [t, confirm, report],
  );

  const refresh = useCallback<SuggestionActions['refresh']>(
    async (kinds) => {
      const { refreshingSuggestions, refreshSuggestions } = usePersonalizationStore.getState();
      // Reads the current state instead of the rendered `refreshing`, which can be outdated when
      // two clicks come before the next render. The second call resolves without a toast.
      if (refreshingSuggestions) return;
      try {
        const warnings = await refreshSuggestions(kinds);
        // Warnings mean that the refresh went through with limits, so they replace the success
        // toast and aren't treated as an error.
        if (warnings.length > 0) show(t('suggestions.degraded'), 'info');
        else show(t('suggestions.refreshed'), 'success');
      } catch (failure) {
        report(failure);
      }
    },
    [t, show, report],
  );

  return { accept, dismiss, refresh, refreshing, confirmDialog };
}
