import {
  VoiceprintRegistrationOutcome,
  type VoiceprintRegistrationResult as VoiceprintRegistrationResultMessage,
} from '#schema/vorlane/voiceprint/v1/registration_pb.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';
import { parseVoiceprint, type Voiceprint } from './voiceprint.ts';
import {
  parseVoiceprintHistoryReconciliation,
  type VoiceprintHistoryReconciliation,
} from './voiceprintHistory.ts';

/**
 * The voiceprint to which a new sample was added. `registration_outcome` says whether the voiceprint existed before.
 */
export interface VoiceprintRegistrationResult extends Voiceprint {
  registration_outcome: 'merged' | 'created';
  /** Undefined if the service doesn't search earlier recordings for the voice. */
  history_reconciliation?: VoiceprintHistoryReconciliation;
}

export const parseVoiceprintRegistrationResult = ({
  voiceprint,
  outcome,
  historyReconciliation,
}: VoiceprintRegistrationResultMessage): VoiceprintRegistrationResult => ({
  ...parseVoiceprint(requirePart(voiceprint, 'voiceprint')),
  registration_outcome: outcome === VoiceprintRegistrationOutcome.MERGED ? 'merged' : 'created',
  history_reconciliation:
    historyReconciliation && parseVoiceprintHistoryReconciliation(historyReconciliation),
});
