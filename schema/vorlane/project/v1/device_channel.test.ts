/*
 * Pins the binary form of frames on the device channel, for both directions. Each frame must
 * encode to the given hex, and that hex must decode to an equal frame, so renumbering a field in
 * use fails here.
 */
import { expect, test } from 'vitest';
import {
  DeviceClientFrameSchema,
  DeviceServerFrameSchema,
} from '#schema/vorlane/project/v1/device_channel_pb.ts';
import { DeviceToolFailure } from '#schema/vorlane/project/v1/device_tool_pb.ts';
import { create, fromBinary, toBinary } from '../../../runtime.ts';

/**
 * The three characters take nine bytes in UTF-8, so the length in the expected bytes counts bytes,
 * not characters.
 */
const refusal = { failure: DeviceToolFailure.CANCELLED, message: '已取消' };

// Desktop applications that are installed already speak exactly these bytes.
test.each([
  [
    'a heartbeat',
    DeviceClientFrameSchema,
    create(DeviceClientFrameSchema, { frame: { case: 'heartbeat', value: {} } }),
    '1a00',
  ],
  [
    'a cancelled call',
    DeviceClientFrameSchema,
    create(DeviceClientFrameSchema, {
      frame: {
        case: 'toolResult',
        value: { callId: 'c1', outcome: { case: 'error', value: refusal } },
      },
    }),
    '12130a026331120d080b1209e5b7b2e58f96e6b688',
  ],
  [
    'a ping',
    DeviceServerFrameSchema,
    create(DeviceServerFrameSchema, { frame: { case: 'ping', value: {} } }),
    '2200',
  ],
])('%s keeps its form on the device channel', (_, type, frame, bytes) => {
  // An empty message still writes its tag and a zero length, which is how the chosen case
  // survives.
  expect(Buffer.from(toBinary(type, frame)).toString('hex')).toBe(bytes);
  expect(fromBinary(type, Buffer.from(bytes, 'hex'))).toEqual(frame);
});
