// Browser tests share one origin: each file starts with what a first visit finds.
localStorage.clear();
sessionStorage.clear();
