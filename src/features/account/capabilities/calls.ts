import { enumWord } from '#schema/readers/enumWords.ts';
import { fromJson } from '#schema/runtime.ts';
import { AssistantCapabilitiesSchema } from '#schema/vorlane/assistant/v1/capabilities_pb.ts';
import { ConnectorProvider } from '#schema/vorlane/connector/v1/connector_pb.ts';
import { apiClient } from '#transport/calls/clients.ts';
import { lenientReadOptions, readAnswer } from '#transport/calls/replyChecks.ts';

function readCapabilities(json: unknown) {
  const { agent, skills, routines, memory, projects, connectors } = fromJson(
    AssistantCapabilitiesSchema,
    json,
    lenientReadOptions,
  );
  const known = connectors.flatMap((each) => enumWord(ConnectorProvider, each) ?? []);
  return { agent, skills, routines, memory, projects, connectors: [...new Set(known)] };
}

export async function getAssistantCapabilities() {
  const answer = await apiClient.get('/assistant/capabilities');
  // A service that offers nothing may say so with an empty answer.
  return readAnswer({ ...answer, data: answer.data || {} }, readCapabilities);
}
