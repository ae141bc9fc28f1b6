import { GetProfileResponseSchema } from '#schema/vorlane/profile/v1/profile_pb.ts';
import { deviceTimeZone } from '#texts/deviceTimeZone.ts';
import { apiCall } from '#transport/calls/apiCall.ts';
import { mapProfile } from './profile.ts';

export const getProfile = () =>
  apiCall('GET', '/profile', {
    query: { time_zone: deviceTimeZone() },
    reply: GetProfileResponseSchema,
    read: mapProfile,
  });
