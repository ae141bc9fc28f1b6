/*
 * Requests the capabilities with a GET call, whose reply is described by
 * `SummaryCapabilitiesSchema` and converted by `parseSummaryCapabilities`.
 */
import { SummaryCapabilitiesSchema } from '#schema/agent/summary/v1/capabilities_pb.ts';
import { apiCall } from '#transport/calls/apiCall.ts';
import { parseSummaryCapabilities } from './summaryCapabilities.ts';

export const getSummaryCapabilities = () =>
  apiCall('GET', '/summary/capabilities', {
    reply: SummaryCapabilitiesSchema,
    read: parseSummaryCapabilities,
  });
