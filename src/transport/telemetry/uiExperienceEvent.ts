import { RecordUserBehaviorRequestSchema } from '#schema/vorlane/operations/v1/behavior_pb.ts';
import { apiCall, messageBody } from '#transport/http/apiCall.ts';
import { bareClient } from '#transport/http/clients.ts';
import { newBehaviorEventContext } from './behaviorEvents.ts';
import type { UiExperienceReport } from './uiExperience.ts';

/** A report in passing: it must neither renew nor end the session. */
export const sendUiExperience = (
  { uiVersion, themeId, eventId, occurredAt }: UiExperienceReport,
  accessToken: string,
): Promise<void> =>
  apiCall('POST', '/analytics/behavior-events', {
    client: bareClient,
    headers: { Authorization: `Bearer ${accessToken}` },
    body: messageBody(RecordUserBehaviorRequestSchema, {
      context: newBehaviorEventContext(eventId, new Date(occurredAt)),
      observation: { case: 'uiExperience', value: { uiVersion, themeId } },
    }),
  });
