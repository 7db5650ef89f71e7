/**
 * Tells whether the device has a network connection.
 */
export interface ReachabilityState {
  isConnected: boolean;
}

const current = (): ReachabilityState => ({ isConnected: navigator.onLine });

export const Reachability = {
  fetch: async () => current(),

  /** Calls the listener after every change. Returns the function that removes it. */
  addListener(listener: (state: ReachabilityState) => void): () => void {
    const tell = () => listener(current());
    window.addEventListener('online', tell);
    window.addEventListener('offline', tell);
    return () => {
      window.removeEventListener('online', tell);
      window.removeEventListener('offline', tell);
    };
  },
};
