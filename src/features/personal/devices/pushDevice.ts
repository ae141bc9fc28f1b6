/*
 * Defines the form in which the app handles a phone, and converts the service's message into it.
 * The conversion also checks the reply, so code that receives a `PushDevice` can rely on its id
 * and platform.
 */
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type PushDevice as PushDeviceMessage,
  PushPlatform,
} from '#schema/vorlane/operations/v1/push_device_pb.ts';
import { invalidReply, timestampToIso } from '#transport/calls/replyChecks.ts';

/** A phone that gets push notifications, with its notification settings. */
export interface PushDevice {
  device_id: string;
  platform: WordOf<typeof PushPlatform>;
  app_version?: string;
  os_version?: string;
  schedule_reminder_enabled: boolean;
  routine_result_enabled: boolean;
  summary_completed_enabled: boolean;
  registered_at?: string;
  updated_at?: string;
}

/**
 * Each name is also a key of `PushDevice` with a boolean value, so `device[preference]` reads the
 * setting directly.
 */
export type PushPreference =
  | 'schedule_reminder_enabled'
  | 'routine_result_enabled'
  | 'summary_completed_enabled';

export function mapPushDevice(device: PushDeviceMessage): PushDevice {
  const platform = enumWord(PushPlatform, device.platform);
  // The id is needed to address the phone in later requests, so the reply is refused without it. A
  // platform that has no known word is refused too.
  if (!device.deviceId || !platform) throw invalidReply('push device is required');
  return {
    device_id: device.deviceId,
    platform,
    app_version: device.appVersion || undefined,
    os_version: device.osVersion || undefined,
    schedule_reminder_enabled: device.scheduleReminderEnabled,
    routine_result_enabled: device.routineResultEnabled,
    summary_completed_enabled: device.summaryCompletedEnabled,
    registered_at: timestampToIso(device.registeredAt),
    updated_at: timestampToIso(device.updatedAt),
  };
}
