import { createHmac, randomInt } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import { readObject } from '#core/data/json.ts';
import { sameText } from '../../host/same-text.ts';
import type { Member } from '../accounts/member.ts';
import { Refusal } from '../http/refusal.ts';

/** The event that asks a device to sync. */
export const nudgeEvent = 'sync.nudge';
/** Names this service to the devices. It is no secret. */
export const appKey = 'tolvanix';

const PING_MS = 60_000;

interface Listener {
  readonly socket: WebSocket;
  /** Who may listen on it. */
  member?: Member;
  isSubscribed: boolean;
  answers: boolean;
  /** Its device was signed out: it still hears of that, and of nothing more. */
  isOver?: boolean;
}

export function channelOf({ tenantId }: Pick<Member, 'tenantId'>): string {
  return `private-shop.${tenantId}`;
}

/** Sockets over which the devices of a shop hear that another one changed something. They speak version 7 of Pusher. */
export class ShopChannels {
  readonly #key: Uint8Array;
  readonly #listeners = new Map<string, Listener>();
  readonly #server = new WebSocketServer({ noServer: true, maxPayload: 16 * 1024 });
  readonly #pings = setInterval(() => this.#ping(), PING_MS).unref();

  constructor(key: Uint8Array) {
    this.#key = key;
  }

  readonly accept = (request: IncomingMessage, connection: Duplex, head: Buffer): void => {
    if (request.url?.split('?')[0] !== `/app/${appKey}`) connection.destroy();
    else this.#server.handleUpgrade(request, connection, head, (socket) => this.#welcome(socket));
  };

  /** What a member's device shows to hear of their shop. */
  authorize(member: Member, socketId: string, channel: string): string {
    const listener = this.#listeners.get(socketId);
    if (!listener || channel !== channelOf(member)) throw new Refusal(403, 'forbidden');
    listener.member = member;
    listener.isOver = false;
    return this.#proofOf(socketId, channel);
  }

  /** The shops of which somebody wants to hear. */
  get shops(): string[] {
    const members = [...this.#listeners.values()].flatMap(({ member }) => member ?? []);
    return [...new Set(members.map(({ tenantId }) => tenantId))];
  }

  /** Tells a shop's devices how far it has come, but for the one that brought it there. */
  nudge(tenantId: string, latestVersion: number, except: string | undefined): void {
    for (const { socket, member, isSubscribed, isOver } of this.#listeners.values()) {
      if (!isSubscribed || member?.tenantId !== tenantId || member.deviceId === except) continue;
      send(socket, nudgeEvent, { latest_version: latestVersion }, channelOf(member));
      if (isOver) socket.close();
    }
  }

  /** For a device that is signed out: the next news is its last. */
  dismiss(deviceId: string): void {
    for (const listener of this.#listeners.values()) {
      if (listener.member?.deviceId === deviceId) listener.isOver = true;
    }
  }

  close(): void {
    clearInterval(this.#pings);
    for (const { socket } of this.#listeners.values()) socket.terminate();
  }

  #welcome(socket: WebSocket): void {
    const socketId = `${randomInt(1e9)}.${randomInt(1e9)}`;
    const listener: Listener = { socket, isSubscribed: false, answers: true };
    this.#listeners.set(socketId, listener);
    socket.on('error', () => {});
    socket.on('close', () => this.#listeners.delete(socketId));
    socket.on('message', (frame) => this.#hear(socketId, listener, readObject(String(frame))));
    send(socket, 'pusher:connection_established', { socket_id: socketId, activity_timeout: 120 });
  }

  #hear(socketId: string, listener: Listener, { event, data }: Readonly<Record<string, unknown>>): void {
    listener.answers = true;
    if (event === 'pusher:ping') send(listener.socket, 'pusher:pong', {});
    if (event !== 'pusher:subscribe' || !listener.member) return;
    const { auth, channel } = readObject(JSON.stringify(data));
    const own = channelOf(listener.member);
    listener.isSubscribed = channel === own && sameText(String(auth), this.#proofOf(socketId, own));
    if (listener.isSubscribed) send(listener.socket, 'pusher_internal:subscription_succeeded', {}, own);
    else send(listener.socket, 'pusher:error', { code: 4009, message: 'Not authorized' });
  }

  /** Drops who has not answered since the last time: a device that lost its network does not say goodbye. */
  #ping(): void {
    for (const listener of this.#listeners.values()) {
      if (!listener.answers) listener.socket.terminate();
      listener.answers = false;
      send(listener.socket, 'pusher:ping', {});
    }
  }

  #proofOf(socketId: string, channel: string): string {
    return `${appKey}:${createHmac('sha256', this.#key).update(`${socketId}:${channel}`).digest('hex')}`;
  }
}

/** The data travel as a text within the text, as the protocol wants it. */
function send(socket: WebSocket, event: string, data: object, channel?: string): void {
  socket.send(JSON.stringify({ event, channel, data: JSON.stringify(data) }));
}
