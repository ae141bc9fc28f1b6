/*
 * Sends the requests that list, register, change and unregister phones for push notifications.
 * Callers use the field names and platform words of `PushDevice`. Request bodies are built as
 * schema messages with their own field names, and devices in replies come back through
 * `mapPushDevice`.
 */
import { enumValue } from '#schema/readers/enumWords.ts';
import {
  ListPushDevicesResponseSchema,
  PushDeviceSchema,
  PushPlatform,
  RegisterPushDeviceRequestSchema,
  UpdatePushPreferencesRequestSchema,
} from '#schema/vorlane/operations/v1/push_device_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { mapPushDevice, type PushDevice, type PushPreference } from './pushDevice.ts';

/** Notification settings to send. The service doesn't change settings that are undefined. */
type Preferences = Pick<PushDevice, 'schedule_reminder_enabled'> &
  Partial<Record<PushPreference, boolean>>;

interface Registration extends Preferences {
  platform: PushDevice['platform'];
  device_token: string;
  app_version?: string;
  os_version?: string;
}

/**
 * Renames the settings for both request bodies. A setting that wasn't given stays undefined: `{
 * schedule_reminder_enabled: true }` gives `scheduleReminderEnabled: true` and two undefined
 * fields.
 */
const preferences = (wanted: Preferences) => ({
  scheduleReminderEnabled: wanted.schedule_reminder_enabled,
  routineResultEnabled: wanted.routine_result_enabled,
  summaryCompletedEnabled: wanted.summary_completed_enabled,
});

/**
 * For requests that are answered with a single device.
 */
const asDevice = { reply: PushDeviceSchema, read: mapPushDevice };

export const listPushDevices = () =>
  apiCall('GET', '/push/devices', {
    reply: ListPushDevicesResponseSchema,
    // `mapPushDevice` throws for a device without an id or a known platform, so one such entry
    // fails the whole list.
    read: ({ devices }) => devices.map(mapPushDevice),
  });

export const registerPushDevice = (phone: Registration) =>
  apiCall('POST', '/push/devices', {
    ...asDevice,
    body: messageBody(RegisterPushDeviceRequestSchema, {
      platform: enumValue(PushPlatform, phone.platform),
      deviceToken: phone.device_token,
      appVersion: phone.app_version,
      osVersion: phone.os_version,
      ...preferences(phone),
    }),
  });

export const updatePushPreferences = (deviceId: string, wanted: Preferences) =>
  apiCall('PATCH', path`/push/devices/${deviceId}/preferences`, {
    ...asDevice,
    body: messageBody(UpdatePushPreferencesRequestSchema, { deviceId, ...preferences(wanted) }),
  });

export const unregisterPushDevice = (deviceId: string) =>
  apiCall('DELETE', path`/push/devices/${deviceId}`);
