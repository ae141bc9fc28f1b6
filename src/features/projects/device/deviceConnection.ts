import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampMs } from '@bufbuild/protobuf/wkt';
import { create, fromBinary, toBinary } from '#schema/runtime.ts';
import {
  DeviceClientFrameSchema,
  DeviceServerFrameSchema,
  type DeviceHelloAck,
  type DeviceToolCall,
} from '#schema/vorlane/project/v1/device_channel_pb.ts';
import type { LocalFailure, LocalToolOutcome, LocalToolRequest } from './localTools.ts';
import { localFailure } from './shellFailure.ts';
import { failureToResult, outcomeToResult, toolCallToRequest } from './toolFrames.ts';

type ClientFrame = MessageInitShape<typeof DeviceClientFrameSchema>['frame'];

export interface DeviceWork {
  runTool(request: LocalToolRequest): Promise<LocalToolOutcome>;
  /** Cancels a running script. */
  cancelTool?(callId: string): void;
  /** Called when the service has accepted this computer. */
  onAck(ack: DeviceHelloAck): void;
}

const heartbeatMs = 30_000;
/** If the service sends nothing for this time, the connection counts as lost. */
const idleMs = 75_000;

const failed = localFailure('internal', '本地工具执行失败');
const unsupported = localFailure('unsupported_tool', '本设备不支持该工具');
const cancelled = localFailure('cancelled', '已取消');

/**
 * Runs the tool calls that the service sends over a WebSocket. Resolves when the socket has closed or the signal has
 * aborted.
 */
export function serveConnection(
  socket: WebSocket,
  hello: ClientFrame,
  { runTool, cancelTool, onAck }: DeviceWork,
  signal: AbortSignal,
): Promise<void> {
  /** Tool calls that haven't been answered yet, by call id. */
  const running = new Map<string, LocalToolRequest>();
  /** How far the service's clock is ahead of this computer's clock. */
  let clockOffsetMs = 0;

  function send(frame: ClientFrame): void {
    if (socket.readyState !== WebSocket.OPEN) return;
    socket.send(toBinary(DeviceClientFrameSchema, create(DeviceClientFrameSchema, { frame })));
  }
  const refuse = (callId: string, failure: LocalFailure) =>
    send({ case: 'toolResult', value: failureToResult(callId, failure) });
  const sendHeartbeat = () => send({ case: 'heartbeat', value: {} });

  async function runCall(call: DeviceToolCall): Promise<void> {
    const { callId } = call;
    if (!callId || running.has(callId)) return;
    const request = toolCallToRequest(call, clockOffsetMs);
    if (!request) {
      refuse(callId, unsupported);
      return;
    }
    running.set(callId, request);
    const result = await runTool(request)
      .then((outcome) => outcomeToResult(callId, request.tool, outcome))
      .catch(() => failureToResult(callId, failed));
    if (running.get(callId) !== request) return;
    running.delete(callId);
    send({ case: 'toolResult', value: result });
  }

  function cancel(callId: string): void {
    if (!running.delete(callId)) return;
    cancelTool?.(callId);
    refuse(callId, cancelled);
  }

  function handleFrame(bytes: ArrayBuffer): void {
    const { frame } = fromBinary(DeviceServerFrameSchema, new Uint8Array(bytes));
    if (frame.case === 'helloAck') {
      const { serverTime } = frame.value;
      if (serverTime) clockOffsetMs = timestampMs(serverTime) - Date.now();
      onAck(frame.value);
    } else if (frame.case === 'ping') sendHeartbeat();
    else if (frame.case === 'toolCall') void runCall(frame.value);
    else if (frame.case === 'cancel') cancel(frame.value.callId);
  }

  return new Promise((resolve) => {
    const connection = new AbortController();
    const whileConnected = { signal: connection.signal };
    let heartbeat: ReturnType<typeof setInterval> | undefined;
    let idleTimer: ReturnType<typeof setTimeout> | undefined;

    function end(): void {
      connection.abort();
      clearInterval(heartbeat);
      clearTimeout(idleTimer);
      running.clear();
      socket.close();
      resolve();
    }
    function restartIdleTimer(): void {
      clearTimeout(idleTimer);
      idleTimer = setTimeout(end, idleMs);
    }
    function sendHello(): void {
      send(hello);
      restartIdleTimer();
      heartbeat = setInterval(sendHeartbeat, heartbeatMs);
    }
    function handleMessage({ data }: MessageEvent<unknown>): void {
      if (!(data instanceof ArrayBuffer)) return;
      restartIdleTimer();
      try {
        handleFrame(data);
      } catch {
        end();
      }
    }

    socket.binaryType = 'arraybuffer';
    socket.addEventListener('open', sendHello, whileConnected);
    socket.addEventListener('message', handleMessage, whileConnected);
    socket.addEventListener('close', end, whileConnected);
    signal.addEventListener('abort', end, whileConnected);
    if (socket.readyState === WebSocket.OPEN) sendHello();
    if (signal.aborted) end();
  });
}
