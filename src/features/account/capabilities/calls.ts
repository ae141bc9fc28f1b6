/*
 * Fetches the assistant's features and reduces the reply to plain values, with connectors as words
 * instead of enum numbers.
 */
import { enumWord } from '#schema/readers/enumWords.ts';
import { AssistantCapabilitiesSchema } from '#schema/vorlane/assistant/v1/capabilities_pb.ts';
import { ConnectorProvider } from '#schema/vorlane/connector/v1/connector_pb.ts';
import { apiCall } from '#transport/calls/apiCall.ts';

export const getAssistantCapabilities = () =>
  apiCall('GET', '/assistant/capabilities', {
    reply: AssistantCapabilitiesSchema,
    mayBeEmpty: true,
    read({ agent, skills, routines, memory, projects, connectors }) {
      // Connectors for which enumWord finds no word are dropped, and the Set removes duplicates,
      // so each known connector appears once.
      const knownConnectors = connectors.flatMap((each) => enumWord(ConnectorProvider, each) ?? []);
      return {
        agent,
        skills,
        routines,
        memory,
        projects,
        connectors: [...new Set(knownConnectors)],
      };
    },
  });
