import type { AudioPlayer } from 'expo-audio';

/** Silence, at once. The library's `remove` alone only forgets a player, which then plays on. */
export function endPlayer(player: AudioPlayer): void {
  player.pause();
  player.remove();
  player.release();
}
