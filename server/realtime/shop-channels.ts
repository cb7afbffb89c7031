import { createHmac, randomInt } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import { readObject } from '#core/data/json.ts';
import { sameText } from '../../host/same-text.ts';
import type { Member } from '../accounts/member.ts';
import { Refusal } from '../http/refusal.ts';

/** The event that makes a device sync. */
export const nudgeEvent = 'sync.nudge';
/** Identifies this service to the devices. It is not a secret. */
export const appKey = 'tolvanix';

const PING_MS = 60_000;

interface Listener {
  readonly socket: WebSocket;
  /** The member who listens, once they have proved who they are. */
  member?: Member;
  isSubscribed: boolean;
  answers: boolean;
  /** The device was signed out. It gets one last message, which makes it notice that. */
  isOver?: boolean;
}

export function channelOf({ tenantId }: Pick<Member, 'tenantId'>): string {
  return `private-shop.${tenantId}`;
}

/**
 * Sockets that tell the devices of a shop when another one has changed something. They use version 7 of the Pusher
 * protocol.
 */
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

  /** The proof that a member's device needs to subscribe to their shop. */
  authorize(member: Member, socketId: string, channel: string): string {
    const listener = this.#listeners.get(socketId);
    if (!listener || channel !== channelOf(member)) throw new Refusal(403, 'forbidden');
    listener.member = member;
    listener.isOver = false;
    return this.#proofOf(socketId, channel);
  }

  /** The shops that have listening devices. */
  get shops(): string[] {
    const members = [...this.#listeners.values()].flatMap(({ member }) => member ?? []);
    return [...new Set(members.map(({ tenantId }) => tenantId))];
  }

  /** Tells the devices of a shop about its latest version, except for the device that caused it. */
  nudge(tenantId: string, latestVersion: number, except: string | undefined): void {
    for (const { socket, member, isSubscribed, isOver } of this.#listeners.values()) {
      if (!isSubscribed || member?.tenantId !== tenantId || member.deviceId === except) continue;
      send(socket, nudgeEvent, { latest_version: latestVersion }, channelOf(member));
      if (isOver) socket.close();
    }
  }

  /** Closes a signed-out device's connection after the next message. */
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

  /** Drops listeners that have not answered the last ping: a device that loses its network does not say goodbye. */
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

/** The protocol wants the data as JSON inside a JSON string. */
function send(socket: WebSocket, event: string, data: object, channel?: string): void {
  socket.send(JSON.stringify({ event, channel, data: JSON.stringify(data) }));
}
