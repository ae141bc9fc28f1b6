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

/** The voiceprint that a new sample went into. */
export interface VoiceprintRegistrationResult extends Voiceprint {
  registration_outcome: 'merged' | 'created';
  /** Absent when earlier recordings are not looked at again. */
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
