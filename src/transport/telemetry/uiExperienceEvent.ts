import { apiCall } from '#transport/calls/apiCall.ts';
import { bareClient } from '#transport/calls/clients.ts';
import { behaviorEvent, newBehaviorEventContext } from './behaviorEvents.ts';
import type { UiExperienceReport } from './uiExperience.ts';

/**
 * Sends a report without the usual handling of sessions: a failed report must neither refresh the token nor sign the
 * user out.
 */
export const sendUiExperience = (
  { uiVersion, themeId, eventId, occurredAt }: UiExperienceReport,
  accessToken: string,
): Promise<void> =>
  apiCall('POST', '/analytics/behavior-events', {
    client: bareClient,
    headers: { Authorization: `Bearer ${accessToken}` },
    body: behaviorEvent(
      { case: 'uiExperience', value: { uiVersion, themeId } },
      newBehaviorEventContext(eventId, new Date(occurredAt)),
    ),
  });
