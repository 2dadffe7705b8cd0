/** Animations of position and opacity run outside the script thread where the platform can do that. */
export const nativeDriver = true;
