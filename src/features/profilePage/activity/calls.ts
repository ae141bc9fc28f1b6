/*
 * Defines the two requests for activity, one for a range of days and one for a single day. Both
 * name the message for the query, the message for the reply and the function that turns the reply
 * into the app's own records.
 */
import {
  GetActivityDayRequestSchema,
  GetActivityDayResponseSchema,
  GetActivityHeatmapRequestSchema,
  GetActivityHeatmapResponseSchema,
} from '#schema/vorlane/profile/v1/activity_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { mapActivityDay, mapActivityHeatmap } from './records.ts';

/**
 * Both ends of the range are days such as "2026-03-05", and the time zone goes along with them.
 */
export const getActivityHeatmap = (range: {
  time_zone: string;
  start_day: string;
  end_day: string;
}) =>
  apiCall('GET', '/profile/activity', {
    query: messageBody(GetActivityHeatmapRequestSchema, {
      timeZone: range.time_zone,
      startDay: range.start_day,
      endDay: range.end_day,
    }),
    reply: GetActivityHeatmapResponseSchema,
    read: mapActivityHeatmap,
  });

/**
 * The day is sent twice, in the path and in the query message.
 */
export const getActivityDay = ({ day, time_zone }: { day: string; time_zone: string }) =>
  apiCall('GET', path`/profile/activity/${day}`, {
    query: messageBody(GetActivityDayRequestSchema, { day, timeZone: time_zone }),
    reply: GetActivityDayResponseSchema,
    read: mapActivityDay,
  });
